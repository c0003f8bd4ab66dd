import { BaseController } from '@/core/domain/base_controller';
import { getIt, register } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import type { MeasurementModel } from '@/models/measurement.model';
import type { MeasurementThresholdModel } from '@/models/measurement_threshold.model';
import { MeasurementsRepository } from '../data/measurements.repository';
import { CollectedReadings } from './collected_readings';
import { DeviceReader } from './device_reader';
import { DeviceScanner } from './device_scanner';
import { ManualEntry } from './manual_entry';
import { RegisteredDevices } from './registered_devices';

/**
 * Everything between the wish to measure and the readings' arrival at the server. Each part keeps one subject;
 * whoever follows the controller sees the changes of all of them.
 */
export class AddMeasurementController extends BaseController {
  readonly devices: RegisteredDevices;
  readonly readings: CollectedReadings;
  readonly manualEntry: ManualEntry;
  readonly scanner = new DeviceScanner();
  readonly deviceReader = new DeviceReader();

  /** The background service measures: a screen neither scans nor shows what devices have measured. */
  passiveMode = false;
  /** What devices have measured is sent without asking. */
  autoSend = false;
  /** What `autoSend` has come to. */
  hasSent = false;
  hasSendFailed = false;
  isSending = false;
  /** A stored measurement's note is being changed. */
  isEditingComment = false;
  /** The patient's, to judge readings by. */
  thresholds: readonly MeasurementThresholdModel[] = [];

  /** Set with the next two by a task that asks for a measurement: marks it done. */
  taskMeasurementCallback: (() => void) | null = null;
  /** The first data type that the task asks for, such as "SYS"; empty when there is no task. */
  taskDataTypeCode = '';
  /** The entity id of the patient whose task it is. */
  taskPatientId = '';

  constructor(private readonly measurementsRepository: MeasurementsRepository) {
    super();
    this.devices = new RegisteredDevices(measurementsRepository);
    this.readings = new CollectedReadings(() => Number(sessionManager.credentials.entity));
    this.manualEntry = new ManualEntry(this.devices, this.readings);
  }

  /**
   * For the screen that measures: call it when it opens, and `endVisit` when it closes. Reads the passive mode,
   * lists what waits to be sent, loads devices and thresholds and looks for devices.
   */
  async startVisit({ autoSend = false } = {}) {
    this.autoSend = autoSend;
  }

  endVisit() {}

  /** Loads the devices, and chooses the kind of measurement that a task asks for. */
  async getMeasurementDevices() {
    await this.devices.load();
    this.setInitialManualMeasurementIndex();
  }

  setInitialManualMeasurementIndex() {}

  async getMeasurementThresholds() {
    const { selectedPatient, credentials } = sessionManager;
    const patient = selectedPatient?.username ?? credentials.username ?? '';
    const found = await this.measurementsRepository.getMeasurementThresholds(patient);
    if (found) this.thresholds = found;
    this.notifyListeners();
  }

  /** Does nothing while readings are being sent. */
  returnToMeasurementPage() {
    if (!this.isSending) this.readings.returnToMeasurementPage();
  }

  /** Sends what the comments page shows; answers whether the server holds all of it. What it lacks stays listed. */
  async sendSelectedMeasurements(): Promise<boolean> {
    return false;
  }

  /** Changes the note of a measurement that the server holds; answers whether that was done. */
  async editComment(_comment: string, _measurement: MeasurementModel): Promise<boolean> {
    return false;
  }
}

register(AddMeasurementController, () => new AddMeasurementController(getIt(MeasurementsRepository)));

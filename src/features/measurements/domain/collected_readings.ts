import { ChangeNotifier } from '@/core/domain/change_notifier';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import * as Utils from '@/utils/utils';
import { AddMeasurementHelper } from '../data/add_measurement_helper';

export type Readings = readonly MeasurementDataModel[];

const lists = ['measurements', 'googleFitMeasurements', 'healthConnectMeasurements'] as const;
type ListName = (typeof lists)[number] | 'measurementsToSend';

const isIn = (readings: Readings) => (reading: MeasurementDataModel) =>
  readings.some((other) => other.isSameReading(reading));

/** The readings of one patient that wait to be sent, with what the person has ticked and noted on them. */
export class CollectedReadings extends ChangeNotifier {
  /** Read from devices, or typed. */
  measurements: Readings = [];
  googleFitMeasurements: Readings = [];
  healthConnectMeasurements: Readings = [];
  /** What the comments page shows, and what is sent from there. */
  measurementsToSend: Readings = [];
  isOnCommentsPage = false;
  /** `measurementsToSend` is on its way to the server. */
  isSending = false;
  /** The note being written. */
  comment = '';
  private visit: { patientId: number; hasListedAll: boolean } | null = null;

  /** `patientInView` answers the entity id of the patient whose readings are taken now. */
  constructor(private readonly patientInView: () => number) {
    super();
  }

  /** Whose readings these are: who was in view when the visit began. */
  get patientId() {
    return this.visit?.patientId ?? this.patientInView();
  }

  get all(): Readings {
    return [...this.measurements, ...this.googleFitMeasurements, ...this.healthConnectMeasurements];
  }

  get asValueToDisplay() {
    return this.all.length > 0;
  }

  get numOfMeasurementsToSend() {
    return this.all.filter(({ shouldSend }) => shouldSend).length;
  }

  get isReadyToNextStep() {
    return this.numOfMeasurementsToSend > 0;
  }

  toggleShouldSendMeasurement(index: number) {
    this.toggle('measurements', index, 'shouldSend');
  }

  toggleShouldSendGoogleFitMeasurement(index: number) {
    this.toggle('googleFitMeasurements', index, 'shouldSend');
  }

  toggleShouldSendHealthConnectMeasurement(index: number) {
    this.toggle('healthConnectMeasurements', index, 'shouldSend');
  }

  goToCommentsPage() {
    this.isOnCommentsPage = true;
    this.measurementsToSend = this.all.filter(({ shouldSend }) => shouldSend);
    this.notifyListeners();
    this.store(this.all);
  }

  /** Sends what devices have measured past the comments page. */
  chooseMeasurements() {
    this.measurementsToSend = this.measurements.filter(({ shouldSend }) => shouldSend);
    this.notifyListeners();
  }

  /** Does nothing while readings are being sent. */
  returnToMeasurementPage() {
    if (this.isSending) return;
    this.isOnCommentsPage = false;
    this.measurementsToSend = [];
    this.notifyListeners();
  }

  // Notes

  toggleShouldAddComment(index: number) {
    this.toggle('measurementsToSend', index, 'shouldAddComment');
  }

  get numMeasurementsSelectedToAddComment() {
    return this.measurementsToSend.filter(({ shouldAddComment }) => shouldAddComment).length;
  }

  /** What is on its way takes no more notes. */
  get hasMeasurementToAddCommentSelected() {
    return !this.isSending && this.numMeasurementsSelectedToAddComment > 0;
  }

  get firstMeasurementToAddComment(): MeasurementDataModel | undefined {
    return this.measurementsToSend.find(({ shouldAddComment }) => shouldAddComment);
  }

  setComment(comment: string) {
    this.comment = comment;
    this.notifyListeners();
  }

  /** Writes the note onto every reading that is marked for it. */
  applyComment() {
    const { comment } = this;
    const isMarked = isIn(this.measurementsToSend.filter(({ shouldAddComment }) => shouldAddComment));
    for (const list of [...lists, 'measurementsToSend'] as const) {
      this[list] = this[list].map((reading) =>
        isMarked(reading) ? reading.copyWith({ comment, shouldAddComment: false }) : reading,
      );
    }
    this.notifyListeners();
    this.store(this.all);
  }

  // What happens to the lists

  /**
   * Begins a visit: lists what waits on the disk for the patient in view. In passive mode the background
   * service sends what devices have measured, so only what was typed is listed.
   */
  async open({ typedOnly = false } = {}) {
    const visit = { patientId: this.patientInView(), hasListedAll: false };
    this.visit = visit;
    const stored = await AddMeasurementHelper.getDataBaseMeasurements(visit.patientId);
    if (this.visit !== visit) return;
    this.measurements = typedOnly ? stored.filter(({ manual }) => manual) : stored;
    visit.hasListedAll = !typedOnly;
    this.notifyListeners();
  }

  /** Ends the visit. Everything stays on the disk, for three days. */
  close() {
    if (this.visit?.hasListedAll) {
      AddMeasurementHelper.deleteOldMeasurements(this.visit.patientId).catch(Utils.logFailure);
    }
    this.visit = null;
    this.isSending = false;
    for (const list of lists) this[list] = [];
    this.comment = '';
    this.returnToMeasurementPage();
  }

  /** Lists a reading once it is on the disk. */
  async keep(reading: MeasurementDataModel) {
    const { visit } = this;
    // Even one that cannot be stored may still be sent.
    await AddMeasurementHelper.insertMeasurement(reading, this.patientId).catch(Utils.logFailure);
    // After the end of its visit it waits for the next one.
    if (this.visit !== visit) return;
    const others = this.measurements.filter((earlier) => !reading.replaces(earlier));
    if (others.length < this.measurements.length) void Utils.log('Duplicated measurement, replacing');
    this.measurements = [...others, reading];
    this.notifyListeners();
  }

  setSending(isSending: boolean) {
    this.isSending = isSending;
    this.notifyListeners();
  }

  /** Takes readings from every list. */
  remove(readings: Readings) {
    const isGone = isIn(readings);
    for (const list of [...lists, 'measurementsToSend'] as const) {
      this[list] = this[list].filter((reading) => !isGone(reading));
    }
    this.notifyListeners();
  }

  /** What the person did not want to send leaves with what was sent, from the disk too. */
  async discardUnticked() {
    const unticked = this.all.filter(({ shouldSend }) => !shouldSend);
    this.remove(unticked);
    await AddMeasurementHelper.deleteMeasurements(unticked, this.patientId);
  }

  private toggle(list: ListName, index: number, mark: 'shouldSend' | 'shouldAddComment') {
    const reading = this[list][index];
    if (!reading) return;
    this[list] = this[list].with(index, reading.copyWith({ [mark]: !reading[mark] }));
    this.notifyListeners();
  }

  private store(readings: Readings) {
    AddMeasurementHelper.storeSelectedMeasurements(readings, this.patientId).catch(Utils.logFailure);
  }
}

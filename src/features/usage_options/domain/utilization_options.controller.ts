import { BaseController, ViewState } from '@/core/domain/base_controller';
import { sessionManager } from '@/core/session/session_manager';

/** Asks patients once what they want help with. */
export class UtilizationOptionsController extends BaseController {
  measurement = false;
  medication = false;
  appointment = false;

  get hasChosen() {
    return this.measurement || this.medication || this.appointment;
  }

  toggleMeasurementOption() {
    this.measurement = !this.measurement;
    this.notifyListeners();
  }

  toggleMedicationOption() {
    this.medication = !this.medication;
    this.notifyListeners();
  }

  toggleAppointmentOption() {
    this.appointment = !this.appointment;
    this.notifyListeners();
  }

  async setPreferences() {
    this.setState(ViewState.busy);
    try {
      await store(this.measurement, this.medication, this.appointment);
    } finally {
      this.setState(ViewState.idle);
    }
  }

  /** Whoever doesn't want to choose gets help with everything. */
  setAllPreferences = () => store(true, true, true);
}

/** A patient who was never asked must not miss a medicine: they get help with everything too. */
export async function helpUnasked() {
  if (sessionManager.isPatient && !sessionManager.isHelpChosen) await store(true, true, true);
}

async function store(measurement: boolean, medication: boolean, appointment: boolean) {
  await sessionManager.setTakeMeasurements(measurement);
  await sessionManager.setRemindOfMedication(medication);
  await sessionManager.setScheduleAppointment(appointment);
}

import { BaseController } from '@/core/domain/base_controller';
import type { PatientModel } from '@/models/patient.model';
import * as Utils from '@/utils/utils';
import type { AssignedPatientModel } from '../data/assigned_patient.model';

const shownNames = 2;

/** Who gets a survey or a help video: the patient whom the carer has opened, or patients who are chosen here. */
export abstract class PatientChoiceController extends BaseController {
  isLoadingPatients = false;
  hasPatientsError = false;
  /** Those who can still get it. Null until they are loaded, and when that has failed. */
  unassignedPatients: readonly AssignedPatientModel[] | null = null;
  filteredPatients: readonly AssignedPatientModel[] = [];
  selectedPatients: readonly AssignedPatientModel[] = [];
  patientSearchTerm = '';

  /** The opened patient stays the one who gets it, whoever is opened later. */
  constructor(readonly patient: PatientModel | null) {
    super();
  }

  protected abstract findUnassignedPatients(): Promise<readonly AssignedPatientModel[] | null>;

  async getUnassignedPatients() {
    this.isLoadingPatients = true;
    this.notifyListeners();
    this.unassignedPatients = await this.findUnassignedPatients();
    this.isLoadingPatients = false;
    this.hasPatientsError = this.unassignedPatients === null;
    this.setPatientSearchTerm(this.patientSearchTerm);
  }

  isPatientSelected({ idEntity }: AssignedPatientModel) {
    return this.selectedPatients.some((patient) => patient.idEntity === idEntity);
  }

  toggleSelectedPatient(patient: AssignedPatientModel) {
    this.selectedPatients = this.isPatientSelected(patient)
      ? this.selectedPatients.filter(({ idEntity }) => idEntity !== patient.idEntity)
      : [...this.selectedPatients, patient];
    this.notifyListeners();
  }

  setPatientSearchTerm(term: string) {
    this.patientSearchTerm = term;
    this.filteredPatients = (this.unassignedPatients ?? []).filter(({ name }) => Utils.isFound(term, name));
    this.notifyListeners();
  }

  /** Who gets it, in a few words. */
  get receiverNames(): string {
    const names = this.receivers.flatMap(({ name }) => name ?? []);
    const shown = names.slice(0, shownNames).join(', ');
    return names.length > shownNames ? `${shown} …` : shown;
  }

  protected get usernames() {
    return this.receivers.flatMap(({ username }) => username ?? []);
  }

  private get receivers() {
    return this.patient ? [this.patient] : this.selectedPatients;
  }
}

import { BaseController, ViewState } from '@/core/domain/base_controller';
import { sessionManager } from '@/core/session/session_manager';
import type { UserProfileModel } from '@/models/user_profile.model';
import { isSupportedProfile } from '@/utils/supported_profiles';
import { UserRepository } from '../data/user.repository';

/**
 * The signed-in person's profile or, while a carer has opened a patient, the patient's. On their own, people also
 * choose under which profile code and for which institution they go on; that counts once it is saved.
 */
export class UserProfileScreenController extends BaseController {
  readonly isOwnProfile = sessionManager.selectedPatient === null;
  private readonly username = sessionManager.personInView.username;
  private patientProfile: UserProfileModel | null = null;
  selectedProfile = sessionManager.credentials.profile ?? '';
  private chosenInstitutionIndex: number | undefined;
  profileChanged = false;

  constructor(private readonly repository = new UserRepository()) {
    super();
    this.endWithThis(sessionManager.userUpdatedStream.listen(() => this.onUserUpdated()));
  }

  get userProfile() {
    return this.isOwnProfile ? sessionManager.userProfile : this.patientProfile;
  }

  async load() {
    if (this.userProfile) return;
    this.setState(ViewState.busy);
    const { username } = this;
    const profile = username ? await this.repository.getUserProfileByUsername(username) : null;
    if (!this.isOwnProfile) this.patientProfile = profile;
    else if (profile && username === sessionManager.credentials.username) {
      sessionManager.updateUserProfile(profile);
    }
    this.setState(this.userProfile ? ViewState.idle : ViewState.error);
  }

  private onUserUpdated() {
    if (this.isOwnProfile) this.setState(ViewState.idle);
  }

  /** Every code that the signed-in person has. */
  get profiles(): readonly string[] {
    return Object.keys(sessionManager.userProfile?.profileInstitution ?? {});
  }

  get supportedProfiles() {
    return this.profiles.filter(isSupportedProfile);
  }

  /** Those of the selected profile code. */
  get institutions() {
    return sessionManager.userProfile?.profileInstitution[this.selectedProfile] ?? [];
  }

  get selectedInstitutionIndex(): number {
    const { idInstitution } = sessionManager.credentials;
    const current = this.institutions.findIndex((each) => each.idInstitution === idInstitution);
    return this.chosenInstitutionIndex ?? Math.max(current, 0);
  }

  /** Undefined for a profile code without institutions. */
  get selectedInstitution() {
    return this.institutions.at(this.selectedInstitutionIndex);
  }

  setSelectedProfile(profile: string) {
    this.selectedProfile = profile;
    this.setSelectedInstitutionIndex(0);
  }

  setSelectedInstitutionIndex(index: number) {
    this.chosenInstitutionIndex = index;
    this.profileChanged = true;
    this.notifyListeners();
  }

  /** When a logout has closed the screen, the choice ends with the session. */
  async saveProfile() {
    if (!this.profileChanged || !sessionManager.isLoggedIn) return;
    this.profileChanged = false;
    await sessionManager.switchProfile(this.selectedProfile, this.selectedInstitution?.idInstitution ?? 0);
  }

  get takeMeasurements() {
    return sessionManager.takeMeasurements;
  }

  get remindOfMedication() {
    return sessionManager.remindOfMedication;
  }

  get scheduleAppointments() {
    return sessionManager.scheduleAppointments;
  }

  async toggleMeasurementOption() {
    await sessionManager.setTakeMeasurements(!this.takeMeasurements);
    this.notifyListeners();
  }

  async toggleMedicationOption() {
    await sessionManager.setRemindOfMedication(!this.remindOfMedication);
    this.notifyListeners();
  }

  async toggleAppointmentOption() {
    await sessionManager.setScheduleAppointment(!this.scheduleAppointments);
    this.notifyListeners();
  }
}

import { BaseController, ViewState } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { HelpMaterialEvent, Listeners, SurveysEvent } from '@/core/listeners/listeners';
import type { AvailableHelpVideo } from '@/features/help_material/data/available_help_video.model';
import { HelpMaterialsRepository } from '@/features/help_material/data/help_materials.repository';
import type { AssignedPatientModel } from '@/features/sharing/data/assigned_patient.model';
import * as Utils from '@/utils/utils';
import type { AvailableSurveyModel } from '../data/available_survey.model';
import { SurveysRepository } from '../data/surveys.repository';

/** What the patients share: how they are found, and how it is taken back from one of them. */
interface Shared {
  getPatients(): Promise<readonly AssignedPatientModel[] | null>;
  takeBack(patient: AssignedPatientModel): Promise<boolean>;
  /** Tells the other screens. */
  announce(): void;
}

/** The patients who have a survey or a help video now. */
export class AssignedPatientsController extends BaseController {
  /** Otherwise it is a help video. */
  readonly isSurvey: boolean;
  /** Null until they are loaded, and when that has failed. */
  patients: readonly AssignedPatientModel[] | null = null;
  filteredPatients: readonly AssignedPatientModel[] = [];
  searchTerm = '';
  private readonly shared: Shared | null;

  constructor(helpVideo: AvailableHelpVideo | null, survey: AvailableSurveyModel | null) {
    super();
    this.isSurvey = survey !== null;
    this.shared = survey ? sharedSurvey(survey) : helpVideo && sharedHelpVideo(helpVideo);
    this.getData().catch(Utils.logFailure);
  }

  async getData() {
    this.setState(ViewState.busy);
    this.patients = (await this.shared?.getPatients()) ?? null;
    this.filter();
    this.setState(this.patients ? ViewState.idle : ViewState.error);
  }

  setSearchTerm(term: string) {
    this.searchTerm = term;
    this.filter();
    this.notifyListeners();
  }

  /** Takes the survey or the video back from a patient. */
  async unAssign(patient: AssignedPatientModel) {
    this.setState(ViewState.busy);
    const isTakenBack = (await this.shared?.takeBack(patient)) ?? false;
    if (isTakenBack) {
      this.shared?.announce();
      await this.getData();
    } else {
      this.setState(ViewState.idle);
    }
    return isTakenBack;
  }

  private filter() {
    this.filteredPatients = (this.patients ?? []).filter(({ name }) => Utils.isFound(this.searchTerm, name));
  }
}

const sharedSurvey = (survey: AvailableSurveyModel, repository = getIt(SurveysRepository)): Shared => ({
  getPatients: () => repository.getSurveyAssignedPatients(survey.id!),
  takeBack: async ({ idSession }) => idSession !== null && repository.deleteSurvey(idSession, survey.id),
  announce: () => Listeners.surveysListener.add(SurveysEvent.unAssignPatientSurvey),
});

const sharedHelpVideo = (
  { idVideo }: AvailableHelpVideo,
  repository = getIt(HelpMaterialsRepository),
): Shared => ({
  getPatients: () => repository.getHelpVideoAssignedPatients(idVideo!),
  takeBack: async ({ username }) => username !== null && repository.unassignHelpVideo(idVideo!, username),
  announce: () => Listeners.helpMaterialListener.add(HelpMaterialEvent.unassignHelpVideo),
});

import { BaseController, ViewState } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { Listeners } from '@/core/listeners/listeners';
import type { AssignedPatientModel } from '@/features/sharing/data/assigned_patient.model';
import * as Utils from '@/utils/utils';
import type { AvailableSurveyModel } from '../data/available_survey.model';
import type { SurveyModel } from '../data/survey.model';
import { SurveysRepository } from '../data/surveys.repository';

/** One questionnaire, with those who have it now. */
export class SurveyDetailsController extends BaseController {
  /** Null until they are loaded, and when that has failed. */
  assignedPatients: readonly AssignedPatientModel[] | null = null;
  surveyDetails: SurveyModel | null = null;

  constructor(
    readonly selectedSurvey: AvailableSurveyModel,
    surveysListener = Listeners.surveysListener,
    readonly repository = getIt(SurveysRepository),
  ) {
    super();
    const load = () => void this.getData().catch(Utils.logFailure);
    load();
    this.endWithThis(surveysListener.listen(load));
  }

  async getData() {
    const isOutdated = this.supersede();
    this.setState(ViewState.busy);
    const id = this.selectedSurvey.id!;
    const patients = await this.repository.getSurveyAssignedPatients(id);
    const details = await this.repository.getSurvey(id);
    // What was asked for before a change may not know of it.
    if (isOutdated()) return;
    this.assignedPatients = patients;
    this.surveyDetails = details;
    this.setState(patients && details ? ViewState.idle : ViewState.error);
  }
}

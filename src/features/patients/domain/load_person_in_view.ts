import { getIfMade } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { HelpMaterialController } from '@/features/help_material/domain/help_material.controller';
import { MeasurementController } from '@/features/measurements/domain/measurement.controller';
import { SurveyController } from '@/features/surveys/domain/survey.controller';
import { TaskController } from '@/features/tasks/domain/task.controller';
import * as Utils from '@/utils/utils';

/**
 * Another person has come into view: a carer has opened or left a patient, or somebody has signed in. What lives on
 * turns to that person; what nobody has used yet loads by itself.
 */
export function loadPersonInView() {
  getIfMade(TaskController)?.init();
  // They see nothing of a patient but the tasks.
  if (sessionManager.selectedPatient && sessionManager.hasProfile(['SUP', 'VOL'])) return;
  getIfMade(MeasurementController)?.loadData().catch(Utils.logFailure);
  getIfMade(SurveyController)?.getSurveys().catch(Utils.logFailure);
  getIfMade(HelpMaterialController)?.getHelpVideos().catch(Utils.logFailure);
}

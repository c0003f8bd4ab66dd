import { AnalyticsHelper } from '@/core/analytics/analytics_helper';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import type { TaskModel } from '@/models/task.model';
import * as Utils from '@/utils/utils';
import type { Occurrence, TaskStatus } from '../data/task_requests';
import { TasksRepository } from '../data/tasks.repository';
import { occurrenceOf } from './occurrence';

type Outcome = Omit<TaskStatus, keyof Occurrence>;

/** Whose tasks are shown and carried out: the patient's whom a carer has opened, or one's own. */
export const personInView = () => (sessionManager.selectedPatient ?? sessionManager.credentials).username;

/** Answers whether the server has the outcome, or will have it once there is a network. */
export async function sendOutcome(task: TaskModel, outcome: Outcome): Promise<boolean> {
  const isForPatient = sessionManager.selectedPatient !== null;
  const status = { ...occurrenceOf(task), ...outcome };
  const isRecorded = await getIt(TasksRepository).setTaskStatus(status, personInView() ?? '');
  AnalyticsHelper.logEvent('finish_task', {
    success: String(isRecorded),
    done: String(outcome.done),
    for_patient: String(isForPatient),
  }).catch(Utils.logFailure);
  return isRecorded;
}

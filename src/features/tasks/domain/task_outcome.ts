import { AnalyticsHelper } from '@/core/analytics/analytics_helper';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import type { TaskModel } from '@/models/task.model';
import * as Utils from '@/utils/utils';
import type { Occurrence, TaskStatus } from '../data/task_requests';
import { TasksRepository } from '../data/tasks.repository';
import { occurrenceOf } from './occurrence';

type Outcome = Omit<TaskStatus, keyof Occurrence>;

/** Answers whether the server has the outcome, or will have it once there is a network. */
export async function sendOutcome(task: TaskModel, outcome: Outcome): Promise<boolean> {
  const { personInView, selectedPatient } = sessionManager;
  if (!personInView.username) return false;
  const status = { ...occurrenceOf(task), ...outcome };
  const isRecorded = await getIt(TasksRepository).setTaskStatus(status, personInView.username);
  AnalyticsHelper.logEvent('finish_task', {
    success: String(isRecorded),
    done: String(outcome.done),
    for_patient: String(selectedPatient !== null),
  }).catch(Utils.logFailure);
  return isRecorded;
}

import { AnalyticsHelper } from '@/core/analytics/analytics_helper';
import { StringExtension } from '@/core/extensions/string_extension';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import type { TaskModel } from '@/models/task.model';
import * as Utils from '@/utils/utils';
import { commonRepository } from '../data/common.repository';
import type { Occurrence, TaskStatus } from '../data/task_requests';
import { TasksRepository } from '../data/tasks.repository';
import { occurrenceKey, occurrenceOf } from './occurrence';

type Outcome = Omit<TaskStatus, keyof Occurrence>;

const checkMs = 5000;

/** Answers whether the server has the outcome, or will have it once there is a network. */
export async function sendOutcome(task: TaskModel, outcome: Outcome): Promise<boolean> {
  const { personInView, selectedPatient } = sessionManager;
  if (!personInView.username) return false;
  const status = { ...occurrenceOf(task), ...outcome };
  const isRecorded =
    (await getIt(TasksRepository).setTaskStatus(status, personInView.username)) ||
    (await Utils.atMost(checkMs, isListed(task, outcome, personInView.username), false));
  AnalyticsHelper.logEvent('finish_task', {
    success: String(isRecorded),
    done: String(outcome.done),
    for_patient: String(selectedPatient !== null),
  }).catch(Utils.logFailure);
  return isRecorded;
}

/**
 * Only the answer may have been lost. Asked to try again, the person would record a second dose where several are
 * due, or take one.
 */
async function isListed(task: TaskModel, { done }: Outcome, username: string) {
  const dateTime = StringExtension.toLocalDate(task.taskExecution.begin);
  const plan = await commonRepository.getRemindersAndTasksByDate(username, { dateTime });
  const held = plan?.tasks.find((other) => occurrenceKey(other) === occurrenceKey(task));
  const countIn = ({ executionsData }: TaskModel) =>
    executionsData.filter(({ succeed }) => succeed === done).length;
  return held !== undefined && countIn(held) > countIn(task);
}

import { isSameSecond } from 'date-fns';
import { StringExtension } from '@/core/extensions/string_extension';
import { sessionManager } from '@/core/session/session_manager';
import { commonRepository, type RemindersAndTasks } from '../../data/common.repository';

/**
 * What begins at this very moment in somebody's list. A new entry that stands there has arrived, though the server's
 * answer was lost: whoever is asked to try again would plan it twice.
 */
export async function plannedAt(begin: Date, username: string): Promise<RemindersAndTasks> {
  // A server that has just ended the session tells nothing more.
  const isSignedIn = Boolean(sessionManager.credentials.accessToken);
  const plan =
    isSignedIn && (await commonRepository.getRemindersAndTasksByDate(username, { dateTime: begin }));
  const isThen = (entry: { begin: string }) => isSameSecond(StringExtension.toLocalDate(entry.begin), begin);
  return {
    tasks: (plan ? plan.tasks : []).filter(({ taskExecution }) => isThen(taskExecution)),
    reminders: (plan ? plan.reminders : []).filter(({ taskInformation }) => isThen(taskInformation)),
  };
}

/** Whether the list of the day on which it begins can be read as a whole, and no longer holds it. */
export async function isGone(
  begin: string,
  username: string | null,
  holdsIt: (plan: RemindersAndTasks) => boolean,
): Promise<boolean> {
  const dateTime = StringExtension.toLocalDate(begin);
  const plan = username && (await commonRepository.getRemindersAndTasksByDate(username, { dateTime }));
  return plan && !plan.isIncomplete ? !holdsIt(plan) : false;
}

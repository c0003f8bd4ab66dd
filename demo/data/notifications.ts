/*
 * Builds a fixed set of notifications for anna and marco, dated back from the given moment. A
 * notification's index in its user's list decides how old it is and whether it has been watched,
 * while its type decides whether it has to be resolved.
 */
import { subHours } from 'date-fns';

export interface Notification {
  idNotification: number;
  username: string;
  message: string;
  type: string;
  date: string;
  watched: boolean;
  requiresResolve: boolean | null;
  resolved: boolean | null;
}

const messages = [
  ['HLT', 'Your blood pressure was above its limit'],
  ['CALENDAR', 'Marco Bellini will call you at 15:00'],
  ['MEASUREMENT_NOT_EXECUTED', 'Your weight was not measured this week'],
  ['INFO', 'The health centre is closed on Monday'],
  ['PERIODIC', 'Time for your evening tablet'],
] as const;

const carerMessages = [
  ['HLT', "Henk Dijkstra's blood pressure is critical"],
  ['MEASUREMENT_NOT_EXECUTED', 'Anna Lindqvist has not measured her weight'],
  ['CALENDAR', 'Video call with Anna Lindqvist at 15:00'],
] as const;

/** The newest first; Anna has more than two pages of them. */
export function seededNotifications(now: Date): Notification[] {
  // Index 0 is 1 hour old and each further one 9 hours older: index 3 is 28 hours old and the
  // first to be watched. Both resolve fields stay null unless the type is HLT.
  const notification = (
    username: string,
    idNotification: number,
    index: number,
    [type, message]: readonly [string, string],
  ) => ({
    idNotification,
    username,
    message,
    type,
    date: subHours(now, index * 9 + 1).toISOString(),
    watched: index > 2,
    requiresResolve: type === 'HLT' ? true : null,
    resolved: type === 'HLT' ? index > 2 : null,
  });
  // Anna's 23 entries repeat the five messages in turn. The order by age holds within each user,
  // not across the joined list. Her ids start at 3001 and marco's at 3101, so more than 100 for
  // her would collide.
  return [
    ...Array.from({ length: 23 }, (_, index) =>
      notification('anna', 3001 + index, index, messages[index % messages.length]!),
    ),
    ...carerMessages.map((message, index) => notification('marco', 3101 + index, index, message)),
  ];
}

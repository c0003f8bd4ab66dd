import { addHours, addMilliseconds, lightFormat } from 'date-fns';
import { isLeftBehind } from '@/features/tasks/domain/planning/task_schedule';
import { DateExecutionModel } from '@/models/schedule.model';
import { formatDate } from '@/utils/date_format';

/** A reminder can't lie in the past, nor end before it begins. */
export const areDatesWrong = (start: Date, end: Date | null) =>
  start < new Date() || (end !== null && end < start);

/** Without an end of its own, a reminder takes an hour. One that is moved to another day takes its end along. */
export function endAfterMove(begin: Date, newBegin: Date, ownEnd: Date | null): Date {
  if (!ownEnd) return addHours(newBegin, 1);
  const movedMs = newBegin.getTime() - begin.getTime();
  return isLeftBehind(ownEnd, begin, newBegin) ? addMilliseconds(ownEnd, movedMs) : ownEnd;
}

/** As the server takes them: local days and times. */
export const toDateExecution = (start: Date, end: Date, timeFormat = 'HH:mm:ss') =>
  new DateExecutionModel({
    startTime: lightFormat(start, timeFormat),
    startDate: formatDate(start),
    endTime: lightFormat(end, timeFormat),
    endDate: formatDate(end),
  });

import { lightFormat } from 'date-fns';
import { DateExecutionModel } from '@/models/schedule.model';

/** A reminder can't lie in the past, nor end before it begins. */
export const areDatesWrong = (start: Date, end: Date | null) =>
  start < new Date() || (end !== null && end < start);

/** As the server takes them: local days and times. */
export const toDateExecution = (start: Date, end: Date, timeFormat = 'HH:mm:ss') =>
  new DateExecutionModel({
    startTime: lightFormat(start, timeFormat),
    startDate: lightFormat(start, 'yyyy-MM-dd'),
    endTime: lightFormat(end, timeFormat),
    endDate: lightFormat(end, 'yyyy-MM-dd'),
  });

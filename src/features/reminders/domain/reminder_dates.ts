import { lightFormat } from 'date-fns';
import { DateExecutionModel } from '@/models/schedule.model';
import { formatDate } from '@/utils/date_format';

/** A reminder can't lie in the past, nor end before it begins. */
export const areDatesWrong = (start: Date, end: Date | null) =>
  start < new Date() || (end !== null && end < start);

/** As the server takes them: local days and times. */
export const toDateExecution = (start: Date, end: Date, timeFormat = 'HH:mm:ss') =>
  new DateExecutionModel({
    startTime: lightFormat(start, timeFormat),
    startDate: formatDate(start),
    endTime: lightFormat(end, timeFormat),
    endDate: formatDate(end),
  });

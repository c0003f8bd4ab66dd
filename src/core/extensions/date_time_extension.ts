import { differenceInCalendarDays, isSameDay, isSameHour, startOfDay, startOfMinute } from 'date-fns';

interface DateParts {
  year?: number;
  /** Counted from 1. */
  month?: number;
  day?: number;
  hour?: number;
  minute?: number;
  second?: number;
  millisecond?: number;
}

interface Precision {
  /** Only the days count. */
  withoutTime?: boolean;
}

const truncated = (date: Date, { withoutTime = false }: Precision = {}) =>
  withoutTime ? startOfDay(date) : startOfMinute(date);

/** Dates compared as people read them: to the minute or to the day, in local time. */
export const DateTimeExtension = {
  /** Without a date, now is copied. A part out of range rolls over: 31 April is 1 May. */
  copyWith(date: Date | null | undefined, parts: DateParts) {
    const source = date ?? new Date();
    return new Date(
      parts.year ?? source.getFullYear(),
      (parts.month ?? source.getMonth() + 1) - 1,
      parts.day ?? source.getDate(),
      parts.hour ?? source.getHours(),
      parts.minute ?? source.getMinutes(),
      parts.second ?? source.getSeconds(),
      parts.millisecond ?? source.getMilliseconds(),
    );
  },

  isBeforeX: (date: Date, other: Date, precision?: Precision) =>
    truncated(date, precision) < truncated(other, precision),

  isAfterX: (date: Date, other: Date, precision?: Precision) =>
    truncated(date, precision) > truncated(other, precision),

  isSimilarX: (date: Date, other: Date) => isSameDay(date, other),

  isAfterOrSimilarX: (date: Date, other: Date) => startOfDay(date) >= startOfDay(other),

  /** In calendar days, whatever the clocks do between them. */
  differenceByDay: (date: Date, other: Date) => differenceInCalendarDays(date, other),

  compareByHour: (date: Date, other: Date) => isSameHour(date, other),
};

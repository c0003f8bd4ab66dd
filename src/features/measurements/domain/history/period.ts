import {
  addDays,
  addMonths,
  addYears,
  endOfDay,
  endOfMonth,
  endOfYear,
  startOfDay,
  startOfMonth,
  startOfYear,
  subDays,
} from 'date-fns';

/** The kinds of period that a history can show, in the order in which they are offered. */
export enum TimeFormat {
  day = 'day',
  week = 'week',
  month = 'month',
  year = 'year',
}

export const timeFormats = Object.values(TimeFormat);

/** From the first instant of its first day to the last one of its last day, in local time. */
export interface Period {
  readonly start: Date;
  readonly end: Date;
}

// A chart "week" is five days, not seven.
const weekDays = 5;

interface Kind {
  /** The period that a day lies in, or, of a week, that it ends. */
  around(day: Date): Period;
  /** A day of the period after the one that ends here. */
  later(end: Date): Date;
}

const kinds: Record<TimeFormat, Kind> = {
  [TimeFormat.day]: {
    around: (day) => ({ start: startOfDay(day), end: endOfDay(day) }),
    later: (end) => addDays(end, 1),
  },
  [TimeFormat.week]: {
    around: (day) => ({ start: startOfDay(subDays(day, weekDays - 1)), end: endOfDay(day) }),
    later: (end) => addDays(end, weekDays),
  },
  [TimeFormat.month]: {
    around: (day) => ({ start: startOfMonth(day), end: endOfMonth(day) }),
    later: (end) => addMonths(end, 1),
  },
  [TimeFormat.year]: {
    around: (day) => ({ start: startOfYear(day), end: endOfYear(day) }),
    later: (end) => addYears(end, 1),
  },
};

export const periodAround = (day: Date, format: TimeFormat) => kinds[format].around(day);

/** Periods follow each other without gaps. */
export const periodAfter = ({ end }: Period, format: TimeFormat) =>
  periodAround(kinds[format].later(end), format);

export const periodBefore = ({ start }: Period, format: TimeFormat) =>
  periodAround(subDays(start, 1), format);

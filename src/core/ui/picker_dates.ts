import { addDays, addYears, differenceInCalendarDays, getDaysInMonth } from 'date-fns';

const daysBeforeInYear = 180;

/** Calendar days at the time of the given one, whatever the clocks do between them. */
export const daysAround = (date: Date, before: number, after: number): Date[] =>
  Array.from({ length: before + after }, (_, index) => addDays(date, index - before));

/** Every day of a year, with the given one near its middle. */
export function yearAround(date: Date): Date[] {
  const first = addDays(date, -daysBeforeInYear);
  const length = differenceInCalendarDays(addYears(first, 1), first);
  return daysAround(date, daysBeforeInYear, length - daysBeforeInYear);
}

export interface FullDate {
  year: number;
  /** Counted from 1. */
  month: number;
  day: number;
}

/** The day itself or, where its month is shorter, the month's last. */
export function existingDate({ year, month, day }: FullDate): FullDate {
  return { year, month, day: Math.min(day, daysOf(year, month)) };
}

export const daysOf = (year: number, month: number) => getDaysInMonth(new Date(year, month - 1));

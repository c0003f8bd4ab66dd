/*
 * Forwards to date-fns; atBeginningOfDay answers a new Date and leaves the one it was given
 * unchanged.
 */
import { isSameDay, isToday, isYesterday, startOfDay } from 'date-fns';

/** Days by the local calendar. */
export const DateHelpers = {
  isSameDay: (date: Date, other: Date) => isSameDay(date, other),
  isToday: (date: Date) => isToday(date),
  isYesterday: (date: Date) => isYesterday(date),
  atBeginningOfDay: (date: Date) => startOfDay(date),
};

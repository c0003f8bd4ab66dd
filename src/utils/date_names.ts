import type { AppLocalizations } from '@/core/localization/app_localizations';

/** By the month's number, so that the first one is empty. "date.…" names them. */
export const months = [
  '',
  'january',
  'february',
  'march',
  'april',
  'may',
  'june',
  'july',
  'august',
  'september',
  'october',
  'november',
  'december',
] as const;

/** By the weekday's number from 1, Monday, to 7, Sunday. "date.…" names them. */
export const weekdays = [
  '',
  'monday',
  'tuesday',
  'wednesday',
  'thursday',
  'friday',
  'saturday',
  'sunday',
] as const;

const shortWeekdays = ['', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'] as const;

export function getMonthString(month: number, localizations: AppLocalizations) {
  const name = months[month];
  return name ? localizations.text(`date.${name}`) : '';
}

export function getMonthStringAbbreviation(month: number, localizations: AppLocalizations) {
  const name = months[month];
  return name ? localizations.text(`date.${name}Abbreviation`) : '';
}

/** The short name: "Mon". */
export function getWeekdayString(weekday: number, localizations: AppLocalizations) {
  const name = shortWeekdays[weekday];
  return name ? localizations.text(`date.${name}`) : '';
}

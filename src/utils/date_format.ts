import { getISODay, isSameDay, isSameMonth, isToday, isTomorrow, isYesterday, lightFormat } from 'date-fns';
import { StringExtension, StringNullableExtension } from '@/core/extensions/string_extension';
import type { AppLocalizations } from '@/core/localization/app_localizations';
import { getMonthString, getMonthStringAbbreviation, weekdays } from './date_names';

const { toLocalDate } = StringExtension;

const words = (...parts: (string | number)[]) => parts.filter((part) => part !== '').join(' ');

const ordinals = new Intl.PluralRules('en', { type: 'ordinal' });
const suffixes: Partial<Record<Intl.LDMLPluralRule, string>> = { one: 'st', two: 'nd', few: 'rd' };

/** "21st" in English, "21" elsewhere. */
function ordinalDay(date: Date, { currentLanguage }: AppLocalizations) {
  const day = date.getDate();
  return currentLanguage === 'en' ? `${day}${suffixes[ordinals.select(day)] ?? 'th'}` : String(day);
}

const dayAndMonth = (date: Date, localizations: AppLocalizations, day: string | number = date.getDate()) =>
  words(day, localizations.text('date.of'), getMonthString(date.getMonth() + 1, localizations));

const shortMonth = (date: Date, localizations: AppLocalizations) =>
  getMonthStringAbbreviation(date.getMonth() + 1, localizations);

const weekdayName = (date: Date, localizations: AppLocalizations) => {
  const name = weekdays[getISODay(date)];
  return name ? localizations.text(`date.${name}`) : '';
};

const todayPrefix = (date: Date, localizations: AppLocalizations) =>
  isToday(date) ? `${localizations.text('date.today')}, ` : '';

/** What is no date is shown as it came: a medicine that has ended must not seem to go on. */
export function dateLabel(text: string, write: (date: Date) => string) {
  const date = StringNullableExtension.toDateOrNull(text);
  return date ? write(date) : text;
}

export const compareDates = (a: Date, b: Date) => isSameDay(a, b);

/** "2026-03-07", as requests carry a date. */
export const formatDate = (date: Date) => lightFormat(date, 'yyyy-MM-dd');

/** "2026-03-07T08:05:30.123", as measurements carry their date: local time without a zone. */
export const toLocalIsoString = (date: Date) => lightFormat(date, "yyyy-MM-dd'T'HH:mm:ss.SSS");

/** "08:05" */
export const getSchedulingTimeString = (date: Date) => lightFormat(date, 'HH:mm');

export const dateStringToTimeString = (text: string) => dateLabel(text, getSchedulingTimeString);

/** "7 March" */
export const getNextTaskTimeString = (date: Date, localizations: AppLocalizations) =>
  dayAndMonth(date, localizations);

/** "7th March" */
export const getTaskDateString = (date: Date, localizations: AppLocalizations) =>
  dayAndMonth(date, localizations, ordinalDay(date, localizations));

/** "7 March, 08:05" */
export const getMeasurementDialogTimeString = (date: Date, localizations: AppLocalizations) =>
  `${dayAndMonth(date, localizations)}, ${getSchedulingTimeString(date)}`;

/** "Today, 7 March" */
export const getMeasurementDateString = (date: Date, localizations: AppLocalizations) =>
  todayPrefix(date, localizations) + dayAndMonth(date, localizations);

/** "saturday, 7 March" */
export const getSchedulingDateString = (date: Date, localizations: AppLocalizations) =>
  `${weekdayName(date, localizations).toLowerCase()}, ${dayAndMonth(date, localizations)}`;

/** "saturday, 7 March, 08:05" */
export const getSchedulingDateTimeString = (date: Date, localizations: AppLocalizations) =>
  `${getSchedulingDateString(date, localizations)}, ${getSchedulingTimeString(date)}`;

/** "7th March, 2026" */
const writtenDate = (date: Date, localizations: AppLocalizations) =>
  `${dayAndMonth(date, localizations, ordinalDay(date, localizations))}, ${date.getFullYear()}`;

/** "Saturday, 7th March, 2026" */
export const getLastReactionDate = (text: string, localizations: AppLocalizations) =>
  dateLabel(text, (date) => `${weekdayName(date, localizations)}, ${writtenDate(date, localizations)}`);

/** "Today, 7th March, 2026" */
export const getFullWrittenDate = (date: Date, localizations: AppLocalizations) =>
  todayPrefix(date, localizations) + writtenDate(date, localizations);

/** "7th March of 2026" */
export const getSurveyStartDate = (text: string, localizations: AppLocalizations) =>
  dateLabel(text, (date) => {
    const day = dayAndMonth(date, localizations, ordinalDay(date, localizations));
    return words(day, localizations.text('date.of'), date.getFullYear());
  });

/** "today" or "7th March" */
export const getSurveyEndDate = (text: string, localizations: AppLocalizations) =>
  dateLabel(text, (date) => {
    if (isToday(date)) return localizations.text('date.today').toLowerCase();
    return dayAndMonth(date, localizations, ordinalDay(date, localizations));
  });

/** "Answered today" or "Answered on 7th March" */
export function getSurveyAnsweredOnDate(text: string, localizations: AppLocalizations) {
  const date = StringNullableExtension.toDateOrNull(text);
  const key = date && isToday(date) ? 'answeredCapital' : 'answeredOn';
  return `${localizations.text(`patientSurveysTab.${key}`)} ${getSurveyEndDate(text, localizations)}`;
}

function nearDay(date: Date, localizations: AppLocalizations) {
  if (isToday(date)) return localizations.text('date.today');
  if (isYesterday(date)) return localizations.text('date.yesterday');
  if (isTomorrow(date)) return localizations.text('date.tomorrow');
  return lightFormat(date, 'd/M/yyyy');
}

/** "Today at 08:05" */
export const getNearMomentString = (text: string, localizations: AppLocalizations) =>
  dateLabel(text, (date) =>
    words(nearDay(date, localizations), localizations.text('date.at'), getSchedulingTimeString(date)),
  );

/** " - Today at 08:05", to follow a measurement's name. */
export function getMeasurementCardDate(text: string, localizations: AppLocalizations) {
  const moment = getNearMomentString(text, localizations);
  return moment && ` - ${moment}`;
}

/** "March 2026" */
export const getMonthAndYear = (date: Date, localizations: AppLocalizations) =>
  `${getMonthString(date.getMonth() + 1, localizations)} ${date.getFullYear()}`;

/** "28 Feb to" or, within one month, "21 to"; nothing when the period is one day. */
function periodStart(start: Date, end: Date, localizations: AppLocalizations) {
  if (isSameDay(start, end)) return '';
  const month = isSameMonth(start, end) ? '' : shortMonth(start, localizations);
  return words(start.getDate(), month, localizations.text('date.to'));
}

const dayAndShortMonth = (date: Date, localizations: AppLocalizations) =>
  words(date.getDate(), localizations.text('date.of'), shortMonth(date, localizations));

/** "21 to 27 Dec 2026" */
export const getWeekSelectorString = (start: Date, end: Date, localizations: AppLocalizations) =>
  words(periodStart(start, end, localizations), dayAndShortMonth(end, localizations), end.getFullYear());

/** "21 to 27 Dec", or "27 December" for one day. */
export function getPeriodSelectorString(startText: string, endText: string, localizations: AppLocalizations) {
  const [start, end] = [toLocalDate(startText), toLocalDate(endText)];
  if (isSameDay(start, end)) return dayAndMonth(end, localizations);
  return words(periodStart(start, end, localizations), dayAndShortMonth(end, localizations));
}

/*
 * Puts a task's periodicity into localized words. The type picks a text key from the tables below,
 * and the count in the options decides between singular and plural wording.
 */
import type { AppLocalizations } from '@/core/localization/app_localizations';
import { type PeriodicityModel, PeriodicityTypeEnum } from '@/models/periodicity.model';

const repetitions = {
  [PeriodicityTypeEnum.single]: 'singleTask',
  [PeriodicityTypeEnum.hourly]: 'hourlyTask',
  [PeriodicityTypeEnum.daily]: 'dailyTask',
  [PeriodicityTypeEnum.weekly]: 'weeklyTask',
} as const;

/**
 * There is no entry for single, so both functions that read this table return early for that type.
 */
const units = {
  [PeriodicityTypeEnum.hourly]: 'hour',
  [PeriodicityTypeEnum.daily]: 'day',
  [PeriodicityTypeEnum.weekly]: 'week',
} as const;

/** "Daily" */
export const getPeriodicityString = ({ type }: PeriodicityModel, localizations: AppLocalizations) =>
  localizations.text(`addTaskScreen.${repetitions[type]}`);

/** "3 days" */
export function getIntervalString({ type, options }: PeriodicityModel, localizations: AppLocalizations) {
  // Zero passes this check, since only null means that no count is given.
  if (options === null || type === PeriodicityTypeEnum.single) return ' ';
  const unit = units[type];
  return `${options} ${localizations.text(`addTaskScreen.${options < 2 ? unit : (`${unit}s` as const)}`)}`;
}

/** "Every day" or "Every 3 days" */
export function getDetailsScreenPeriodicityString(
  { type, options }: PeriodicityModel,
  localizations: AppLocalizations,
) {
  // A null count is taken as 1: weekly with null gives "Every week", while daily with 3 goes on to
  // "Every 3 days".
  if (type === PeriodicityTypeEnum.single || (options ?? 1) === 1) {
    return localizations.text(`taskDetailsScreen.${repetitions[type]}`);
  }
  const every = localizations.text('taskDetailsScreen.every');
  return `${every} ${options} ${localizations.text(`taskDetailsScreen.${units[type]}s`)}`;
}

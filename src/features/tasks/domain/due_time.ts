import { differenceInMinutes } from 'date-fns';
import { StringExtension } from '@/core/extensions/string_extension';
import type { AppLocalizations } from '@/core/localization/app_localizations';
import type { DataContentModel } from '@/models/data_content.model';
import { TaskConstants } from '@/resources/task_constants';
import * as Utils from '@/utils/utils';

const { toLocalDate } = StringExtension;

const closeMs = 10 * 60_000;

/** Due in less than ten minutes, or already: only what is executed is never urgent. */
export const isCloseToTaskTime = (begin: string, executed: boolean) =>
  !executed && toLocalDate(begin).getTime() - Date.now() < closeMs;

/** "In 5 minutes", "Now" or "Overdue"; "Not done" for what was missed and can't be done late either. */
export function getCloseToTaskTimeString(
  begin: string,
  end: string,
  isMissed: boolean,
  localizations: AppLocalizations,
) {
  const now = new Date();
  if (isMissed) return StringExtension.capitalized(localizations.text('tasksTab.rejected'));
  if (toLocalDate(end) < now) return localizations.text('taskDetailsScreen.expired');
  if (toLocalDate(begin) < now) return localizations.text('taskDetailsScreen.now');
  const minutes = differenceInMinutes(toLocalDate(begin), now);
  const unit = localizations.text(`taskDetailsScreen.${minutes === 1 ? 'minute' : 'minutes'}`);
  return `${localizations.text('taskDetailsScreen.within')} ${minutes} ${unit}`;
}

/** "7th March" */
export const getDateString = (begin: string, localizations: AppLocalizations) =>
  Utils.getTaskDateString(toLocalDate(begin), localizations);

/** "1 h 30 mins"; empty for no time at all. */
export function getTaskDuration(begin: string, end: string, localizations: AppLocalizations) {
  const duration = Math.max(0, differenceInMinutes(toLocalDate(end), toLocalDate(begin)));
  const [hours, minutes] = [Math.floor(duration / 60), duration % 60];
  const unit = localizations.text(`taskDetailsScreen.${minutes === 1 ? 'min' : 'mins'}`);
  return [hours > 0 && `${hours} h`, minutes > 0 && `${minutes} ${unit}`].filter(Boolean).join(' ');
}

/** "15 minutes before"; empty without an alert, or with one that the application can't name. */
export function getAlertLabel(
  { defaultExecutionDate }: DataContentModel,
  localizations: AppLocalizations,
): string {
  const minutes = String(defaultExecutionDate?.notificationAlert?.[0]?.value);
  const index = TaskConstants.notificationTimeInMinutes.indexOf(minutes);
  const name = TaskConstants.notificationTimeValues[index];
  return name ? localizations.text(`chooseNotificationTimeDialog.${name}`) : '';
}

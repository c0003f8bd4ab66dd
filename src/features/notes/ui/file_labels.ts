import { lightFormat } from 'date-fns';
import { DateHelpers } from '@/core/extensions/date_helpers';
import { StringExtension } from '@/core/extensions/string_extension';
import type { AppLocalizations } from '@/core/localization/app_localizations';

const kilobyte = 1024;
const megabyte = 1024 * kilobyte;

/** "812 B", "2 KB" or "14 MB" */
export function fileSize(bytes: number) {
  if (bytes < kilobyte) return `${bytes} B`;
  if (bytes < megabyte) return `${Math.round(bytes / kilobyte)} KB`;
  return `${Math.round(bytes / megabyte)} MB`;
}

/** "Today, 09:05" or "03-03-2026, 09:05" */
export function fileDate(text: string, localizations: AppLocalizations) {
  const date = StringExtension.toLocalDate(text);
  const time = lightFormat(date, 'HH:mm');
  if (DateHelpers.isToday(date)) return `${localizations.text('date.today')}, ${time}`;
  if (DateHelpers.isYesterday(date)) return `${localizations.text('date.yesterday')}, ${time}`;
  return `${lightFormat(date, 'dd-MM-yyyy')}, ${time}`;
}

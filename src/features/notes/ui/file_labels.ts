import { lightFormat } from 'date-fns';
import { DateHelpers } from '@/core/extensions/date_helpers';
import type { AppLocalizations } from '@/core/localization/app_localizations';
import * as Utils from '@/utils/utils';

const kilobyte = 1024;
const megabyte = 1024 * kilobyte;

/** "812 B", "2 KB" or "14 MB" */
export function fileSize(bytes: number) {
  if (bytes < kilobyte) return `${bytes} B`;
  if (bytes < megabyte) return `${Math.round(bytes / kilobyte)} KB`;
  return `${Math.round(bytes / megabyte)} MB`;
}

/** "Today, 09:05" or "03-03-2026, 09:05" */
export const fileDate = (text: string, localizations: AppLocalizations) =>
  Utils.dateLabel(text, (date) => {
    const time = lightFormat(date, 'HH:mm');
    if (DateHelpers.isToday(date)) return `${localizations.text('date.today')}, ${time}`;
    if (DateHelpers.isYesterday(date)) return `${localizations.text('date.yesterday')}, ${time}`;
    return `${lightFormat(date, 'dd-MM-yyyy')}, ${time}`;
  });

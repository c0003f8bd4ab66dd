import { parseISO } from 'date-fns/parseISO';
import type { AppLocalizations } from '@/core/localization/app_localizations';

const minuteMs = 60_000;
const hourMs = 60 * minuteMs;
const dayMs = 24 * hourMs;

/** "5 min ago"; empty for a date that can't be read. */
export function getNotificationAge(date: string | null, texts: AppLocalizations): string {
  const ageMs = Date.now() - parseISO(date ?? '').getTime();
  if (Number.isNaN(ageMs)) return '';
  if (ageMs < minuteMs) return texts.text('notificationTab.now');
  const ago = (unitMs: number, one: 'minute' | 'hour' | 'day', many: 'minute' | 'hours' | 'days') => {
    const count = Math.floor(ageMs / unitMs);
    const elapsedTime = `${count} ${texts.text(`notificationTab.${count === 1 ? one : many}`)}`;
    return texts.textWithVariables('notificationTab.ago', { elapsedTime });
  };
  if (ageMs < hourMs) return ago(minuteMs, 'minute', 'minute');
  return ageMs < dayMs ? ago(hourMs, 'hour', 'hours') : ago(dayMs, 'day', 'days');
}

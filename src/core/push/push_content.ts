import { LocaleExtension } from '@/core/extensions/locale_extension';
import type { Locale } from '@/core/localization/supported_languages';
import type { PushMessage } from '@/platform/push/push_messaging';

/** Calls that are announced, taken back or missed. Every other message is plain text for the person. */
const incomingActions = ['starting', 'starting_appointment'];
const missedActions = ['starting_canceled', 'not_answered'];

export const isIncomingCall = (action: unknown) => incomingActions.includes(String(action));
export const isMissedCall = (action: unknown) => missedActions.includes(String(action));

/** The application shows these itself; the server's own notification announces the others. */
export const isNotificationHandledLocally = (action: unknown) =>
  isIncomingCall(action) || isMissedCall(action);

/** About a call it is a frame of the signalling, which the calls read. */
export type PushContent = Readonly<Record<string, unknown>>;

/** What the server put into the message: JSON text under "message". Null when it can't be read. */
export function contentOf({ data }: PushMessage): PushContent | null {
  try {
    const content: unknown = JSON.parse(data.message);
    const isObject = typeof content === 'object' && content !== null && !Array.isArray(content);
    return isObject ? (content as PushContent) : null;
  } catch {
    return null;
  }
}

/** What a notification carries that the application has shown for a message. Null for every other one. */
export function contentInPayload(payload: string | null): PushContent | null {
  try {
    return contentOf({ data: JSON.parse(payload ?? '{}') });
  } catch {
    return null;
  }
}

interface CallTexts {
  incoming: string;
  missed: string;
}

/** A call is announced in these two languages only. */
export const callTexts = (locale: Locale | undefined): CallTexts =>
  locale && LocaleExtension.isPortuguese(locale)
    ? { incoming: 'Recebendo chamada', missed: 'Chamada perdida' }
    : { incoming: 'Incoming call', missed: 'Missed call' };

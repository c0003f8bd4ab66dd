import { LocaleExtension } from '@/core/extensions/locale_extension';
import type { Locale } from '@/core/localization/supported_languages';
import { MessageContainer } from '@/models/message_container.model';
import type { PushMessage } from '@/platform/push/push_messaging';

/** Calls that are announced, taken back or missed. Every other message is plain text for the person. */
const incomingActions = ['starting', 'starting_appointment'];
const missedActions = ['starting_canceled', 'not_answered'];

export const isIncomingCall = (action: unknown) => incomingActions.includes(String(action));
export const isMissedCall = (action: unknown) => missedActions.includes(String(action));

/** The application shows these itself; the server's own notification announces the others. */
export const isNotificationHandledLocally = (action: unknown) =>
  isIncomingCall(action) || isMissedCall(action);

/** What the server put into the message: JSON text under "message". Null when it can't be read. */
export function contentOf({ data }: PushMessage): MessageContainer | null {
  try {
    const content: unknown = JSON.parse(data.message);
    const isObject = typeof content === 'object' && content !== null && !Array.isArray(content);
    return isObject ? MessageContainer.fromJson(content as Record<string, unknown>) : null;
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

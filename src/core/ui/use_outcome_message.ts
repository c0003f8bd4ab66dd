import * as Utils from '@/utils/utils';
import { useRoute } from '../navigation/route_context';
import { sessionManager } from '../session/session_manager';
import type { MessageType } from './message_type';

/**
 * Says how something went that was done on this screen for a patient. It can take its time: once the screen is closed, another
 * patient may be open, so the message says whom it is about; and whoever has signed in since is told nothing.
 */
export function useOutcomeMessage() {
  const route = useRoute();
  const { username } = sessionManager.credentials;
  return async (patientName: string | null, message: string, type: MessageType) => {
    const present = sessionManager.credentials.username;
    if (present && present !== username) return;
    const isNamed = patientName && route.isClosing && present === username;
    await Utils.showMessageDialog(isNamed ? `${patientName}: ${message}` : message, type);
  };
}

import * as Utils from '@/utils/utils';
import { useRoute } from '../navigation/route_context';
import { rememberPerson } from '../session/remember_person';
import type { MessageType } from './message_type';

/**
 * Says how something went that was done on this screen, perhaps for a patient. It can take its time: once the screen is closed,
 * another patient may be open, so the message says whom it is about; and whoever has signed in since is told nothing.
 */
export function useOutcomeMessage() {
  const route = useRoute();
  const person = rememberPerson();
  return async (message: string, type: MessageType, patientName: string | null = null) => {
    if (person.isReplaced()) return;
    const isNamed = patientName && route.isClosing && person.isSignedIn();
    await Utils.showMessageDialog(isNamed ? `${patientName}: ${message}` : message, type);
  };
}

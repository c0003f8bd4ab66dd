import { PhoneLink } from '../phone/phone_link';
import type { Hello, Welcome } from '../phone/protocol';

const patienceMs = 5000;

/** The desk has the address of its phones' pages without the phone's name in front. */
export const deskOrigin = `${location.protocol}//${location.host.replace(/^[a-z]+\.(?=desk\.)/, '')}`;

interface Connection {
  phone: PhoneLink;
  /** What this page still stores has to go before the application starts. */
  isEmptied: boolean;
}

/** Reaches the phone in the page above; null when this page was opened alone. */
export function connectPhone(hello: Omit<Hello, 'simulatedPhone'>): Promise<Connection | null> {
  const desk = window.top;
  if (!desk || desk === window) return Promise.resolve(null);
  return new Promise((resolve) => {
    const giveUp = setTimeout(() => resolve(null), patienceMs);
    window.addEventListener('message', function onWelcome(message: MessageEvent<Welcome>) {
      const { source, origin, data, ports } = message;
      if (source !== desk || origin !== deskOrigin || data.simulatedPhone !== 'welcome') return;
      window.removeEventListener('message', onWelcome);
      clearTimeout(giveUp);
      resolve({ phone: new PhoneLink(ports[0], data), isEmptied: data.isEmptied });
    });
    desk.postMessage({ simulatedPhone: 'hello', ...hello } satisfies Hello, deskOrigin);
  });
}

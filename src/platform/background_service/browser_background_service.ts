import type { BluetoothCentral } from '../bluetooth/bluetooth_central';
import type { BackgroundService, ServiceInstance } from './background_service';
import {
  endTurn,
  hasServiceBegun,
  isServiceRunning,
  readingsSent,
  requestStop,
  stopRequests,
  tellReadingsSent,
} from './service_turn';

/** A browser shows a device only to the page on which the person has chosen it: the service uses that one's Bluetooth. */
interface ServiceFrame extends Element {
  bluetooth?: BluetoothCentral;
}

/**
 * A browser runs nothing without a page, so the service lives in a hidden frame of the application's: it ends with the
 * page, and begins again with it as after a restart of a phone.
 */
export function browserBackgroundService(bluetooth: BluetoothCentral): BackgroundService {
  let frame: HTMLIFrameElement | undefined;
  let isBooted = false;

  function openFrame() {
    frame?.remove();
    frame = document.createElement('iframe');
    frame.hidden = true;
    frame.title = 'Background service';
    frame.src = '/passive.html';
    Object.assign(frame, { bluetooth } satisfies Partial<ServiceFrame>);
    document.body.append(frame);
  }

  return {
    outlivesApplication: false,
    async configure({ startsOnBoot }) {
      // While another window's service runs, this one waits for its turn.
      if (startsOnBoot && !isBooted) openFrame();
      isBooted = true;
    },
    async start() {
      openFrame();
      return hasServiceBegun();
    },
    isRunning: async () => (frame?.isConnected ? hasServiceBegun() : isServiceRunning()),
    requestStop,
    readingsSent: readingsSent(),
  };
}

/** What the service's page finds around it, beside what every page has. */
export const bluetoothOfApplication = () => (frameElement as ServiceFrame | null)?.bluetooth;

export const browserServiceInstance = (): ServiceInstance => ({
  stopRequests: stopRequests(),
  tellReadingsSent,
  stop: endTurn,
});

import type { DeviceShelf } from '../devices/device_shelf';
import type { SimulatedPhone } from '../phone/simulated_phone';

export type PhoneName = 'patient' | 'carer';

/**
 * What a test in the browser reaches as `window.desk`, with the same calls that the panel makes:
 * `page.evaluate(() => desk.phones.patient.pressHome())`. The application's screen is the frame that has the
 * phone's name: `page.frameLocator('iframe[name=patient]')`.
 */
export interface DeskApi {
  readonly phones: { patient: SimulatedPhone; carer?: SimulatedPhone };
  /** The Bluetooth devices in reach of the phones. */
  readonly devices: DeviceShelf;
  /** Puts the second phone on the desk. */
  addPhone(): SimulatedPhone;
  /** Starts the application on a phone without data and signs a demo person in once the form is there. */
  startAs(phone: SimulatedPhone, username: string): Promise<void>;
}

declare global {
  var desk: DeskApi;
}

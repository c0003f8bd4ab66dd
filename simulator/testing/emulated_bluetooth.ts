import { DeviceShelf } from '../devices/device_shelf';
import type { EmulatedDevice } from '../devices/emulated_device';
import { PhoneLink } from '../phone/phone_link';
import { simulatedBluetooth } from '../phone/simulated_bluetooth';
import { SimulatedPhone } from '../phone/simulated_phone';

/**
 * Bluetooth for a unit test, with these devices in reach: `platform.bluetooth = emulatedBluetooth(monitor).bluetooth`.
 * It works with a simulated clock too. The phone's adapter is switched off by
 * `phone.change({ isBluetoothOn: false })`.
 */
export function emulatedBluetooth(...devices: EmulatedDevice[]) {
  const shelf = new DeviceShelf();
  for (const device of devices) shelf.add(device);
  const phone = new SimulatedPhone('patient', shelf);
  phone.open();
  const [phonePort, applicationPort] = connectedPorts();
  const { surroundings, launch } = phone.connect({ context: 'application' }, phonePort);
  const bluetooth = simulatedBluetooth(new PhoneLink(applicationPort, { surroundings, launch }));
  return { bluetooth, phone, shelf };
}

/** Like those of a MessageChannel, but they need no turn of the event loop, which a simulated clock would hold. */
function connectedPorts(): [MessagePort, MessagePort] {
  const [one, another] = [new Port(), new Port()];
  one.other = another;
  another.other = one;
  return [one as unknown as MessagePort, another as unknown as MessagePort];
}

class Port extends EventTarget {
  other: Port | undefined;
  onmessage: ((event: { data: unknown }) => void) | null = null;

  postMessage(message: unknown) {
    const data = structuredClone(message);
    queueMicrotask(() => this.other?.onmessage?.({ data }));
  }

  close() {
    this.other = undefined;
  }
}

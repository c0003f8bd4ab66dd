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
  type Port = Pick<MessagePort, 'onmessage' | 'postMessage' | 'close'>;
  const portTo = (other: () => Port): Port => ({
    onmessage: null,
    postMessage(message: unknown) {
      const data = structuredClone(message);
      queueMicrotask(() => other().onmessage?.call(other() as MessagePort, { data } as MessageEvent));
    },
    close() {},
  });
  const one: Port = portTo(() => another);
  const another: Port = portTo(() => one);
  return [one as MessagePort, another as MessagePort];
}

/*
 * Plays the phone to the Fora devices and compares their frames, as hex, with patterns. The table
 * covers those that send as soon as they are subscribed to; the oximeter has a test of its own, as
 * it waits for a command. The helper leaves the connection open when it returns, and that test
 * relies on this to write further commands.
 */
import { expect, test } from 'vitest';
import type { Characteristic } from '@/platform/bluetooth/bluetooth_central';
import type { EmulatedDevice } from './emulated_device';
import { ForaIR20, ForaIR21, ForaP30, ForaP80, ForaPO200 } from './fora_devices';

const place = (service: string, characteristic: string): Characteristic => ({ service, characteristic });
/**
 * Spelled out here as well: if it differed from what the devices list, subscribe would throw.
 */
const standard = (number: string) => `0000${number}-0000-1000-8000-00805f9b34fb`;
const control = place('00001523-1212-efde-1523-785feabcd123', '00001524-1212-efde-1523-785feabcd123');
const bloodPressure = place(standard('1810'), standard('2a35'));
const temperature = place(standard('1809'), standard('2a1c'));

const address = '02:00:00:00:00:01';
const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');

const aMoment = () => new Promise((resolve) => setTimeout(resolve, 5));

/** Switches the device on, listens to it, sends it a command, and answers the frames that came. */
async function talkTo(device: EmulatedDevice, at: Characteristic, command?: string) {
  const frames: string[] = [];
  // Without an argument the last reading stays and the device is only switched on, so a test sets
  // its values before it calls this.
  device.measure();
  await device.connect({ notify: (_, bytes) => frames.push(hex(bytes)), lose: () => device.disconnected() });
  await device.subscribe(at);
  if (command) await device.write(control, Buffer.from(command, 'hex'), true);
  // Subscription and command are both answered from timers, which run only after the awaited calls
  // above.
  await aMoment();
  return frames;
}

/**
 * Object.assign answers the device itself, so this is still a ForaP30, with its setting changed.
 */
const kilopascals = Object.assign(new ForaP30(address), { isInKilopascal: true });
const fahrenheit = Object.assign(new ForaIR20(address), { isInFahrenheit: true });

test.each([
  [new ForaP80(address), { systolic: 120, diastolic: 80, pulse: 72 }, control, /^514300785048a5/],
  [
    new ForaP30(address),
    { systolic: 260, diastolic: 80, pulse: 72 },
    bloodPressure,
    /^06040150008c00.{14}4800$/,
  ],
  [kilopascals, { systolic: 120, diastolic: 80, pulse: 72 }, bloodPressure, /^07a0f06bf0.{18}4800$/],
  [new ForaIR21(address), { temperature: 36.5 }, temperature, /^066d0100ff/],
  [fahrenheit, { temperature: 36.5 }, temperature, /^07d10300ff/],
  [new ForaIR21(address), { temperature: Number.NaN }, temperature, /^06ffff7f00/],
])('$name sends what it measured: %$', async (device, reading, at, frame) => {
  (device as EmulatedDevice).measure(reading);
  // Exactly one frame may come: both calls of measure happen before the subscription and send
  // nothing.
  expect(await talkTo(device, at)).toEqual([expect.stringMatching(frame)]);
});

test('an oximeter answers when it is asked, and goes off when it is told', async () => {
  const device = new ForaPO200(address);
  device.measure({ oxygen: 98, pulse: 72 });
  const frames = await talkTo(device, control, '514702000000a33d');
  expect(frames).toEqual([expect.stringMatching(/^516100000000/), expect.stringMatching(/^516162014800/)]);
  // A frame with a wrong sum is no command.
  await device.write(control, Buffer.from('515000000000a345', 'hex'), true);
  await aMoment();
  expect(device.isOn).toBe(true);
  await device.write(control, Buffer.from('515000000000a344', 'hex'), true);
  await aMoment();
  // Switching off also breaks the link, and the lose callback above reports that back to the
  // device.
  expect(device).toMatchObject({ isOn: false, isConnected: false });
});

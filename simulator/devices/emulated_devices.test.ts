/*
 * Holds the emulated devices to the bytes they send, as patterns over hex strings. Each row of a
 * table gives a device, a reading and a characteristic, and one helper plays the phone: it
 * connects, subscribes, writes a command if there is one, and collects notifications until it
 * switches the device off. One table is for devices that send by themselves, one for those that
 * wait for a command, one for those that send several frames by turns. The last test keeps a
 * single connection open, because what it checks builds on earlier commands.
 */
import { expect, test } from 'vitest';
import type { Characteristic } from '@/platform/bluetooth/bluetooth_central';
import { standard } from './bytes';
import type { EmulatedDevice } from './emulated_device';
import { ForaIR20, ForaIR21, ForaP30, ForaP80, ForaPO200 } from './fora_devices';
import { ForaDM30, ForaW310v4, ForaW550 } from './fora_memory_devices';
import { AlphagomedU807, AlphamedUFR102, AOJ20A, BiolandG427B, JpdFR409 } from './single_frame_devices';
import { BerrymedBM1000C, BerrymedPM6100, LepuPC60FW, Nonin3230 } from './streaming_devices';
import { XiaomiMIBCS2 } from './xiaomi_mibcs2';

const place = (service: string, characteristic: string): Characteristic => ({ service, characteristic });
/**
 * A device throws on a subscription or a write to a pair that it does not list, so these strings
 * must match the model's to the letter, lower case included.
 */
const control = place('00001523-1212-efde-1523-785feabcd123', '00001524-1212-efde-1523-785feabcd123');
const bloodPressure = place(standard('1810'), standard('2a35'));
const temperature = place(standard('1809'), standard('2a1c'));
const oximetry = place(standard('1822'), standard('2a5f'));
const alphamed = place(standard('fff0'), standard('fff1'));
const berrymed = place('49535343-fe7d-4ae5-8fa9-9fafd205e455', '49535343-1e4d-4bd9-ba61-23c647249616');
const lepu = place('6e400001-b5a3-f393-e0a9-e50e24dcca9e', '6e400003-b5a3-f393-e0a9-e50e24dcca9e');
const scale = place(standard('181b'), '00002a2f-0000-3512-2118-0009af100700');

const address = '02:00:00:00:00:01';
/**
 * Two digits for each byte: a gap of 14 digits in a pattern passes over seven bytes, such as a
 * time stamp, which differs from run to run.
 */
const hex = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');

/**
 * Devices answer from a timer, after the promise of the write or the subscription has resolved.
 * Looking at the frames at once would find none.
 */
const aMoment = () => new Promise((resolve) => setTimeout(resolve, 5));

/** Listens to the device, sends it a command, and answers the frames that came. */
async function talkTo(device: EmulatedDevice, at: Characteristic, command?: string, commandAt = at) {
  const frames: string[] = [];
  // The device learns of the broken link only through disconnected, which also clears its
  // subscriptions. Without that call it would still count as connected after switchOff.
  await device.connect({ notify: (_, bytes) => frames.push(hex(bytes)), lose: () => device.disconnected() });
  await device.subscribe(at);
  if (command) await device.write(commandAt, Buffer.from(command, 'hex'), true);
  await aMoment();
  device.switchOff();
  return frames;
}

const pressure = { systolic: 120, diastolic: 80, pulse: 72 };
const oxygen = { oxygen: 98, pulse: 72 };
/**
 * Puts settings that measure does not take straight into the device, and hands back the same
 * device so that it fits into a row.
 */
const set = <Device>(device: Device, settings: Partial<Device>) => Object.assign(device as object, settings);

// Whole numbers mostly come with the low byte first: a systolic value of 260 is 0x0104 and reads
// 0401. In kilopascals 120 mmHg is 16.0, sent as 160 with the exponent -1, hence a0f0. A
// temperature of 36.5 is 365 tenths, 6d01, and in Fahrenheit 97.7 gives 977, d103.
test.each([
  [new ForaP80(address), pressure, control, /^514300785048a5/],
  [new ForaP30(address), { ...pressure, systolic: 260 }, bloodPressure, /^06040150008c00.{14}4800$/],
  [set(new ForaP30(address), { isInKilopascal: true }), pressure, bloodPressure, /^07a0f06bf0.{18}4800$/],
  [new ForaIR21(address), { temperature: 36.5 }, temperature, /^066d0100ff/],
  [set(new ForaIR20(address), { isInFahrenheit: true }), { temperature: 36.5 }, temperature, /^07d10300ff/],
  [new ForaIR21(address), { temperature: Number.NaN }, temperature, /^06ffff7f00/],
  [new Nonin3230(address), oxygen, oximetry, /^..6200480062004800620048002000.{10}$/],
  [set(new Nonin3230(address), { isSure: true }), oxygen, oximetry, /^..(62004800){3}..01.{10}$/],
  [new Nonin3230(address), { oxygen: Number.NaN }, oximetry, /^..ff074700/],
  [new BerrymedBM1000C(address), oxygen, berrymed, /^(86....4862){4}$/],
  [new BerrymedBM1000C(address), { oxygen: Number.NaN }, berrymed, /^(8f....7f7f){4}$/],
  [new AlphagomedU807(address), pressure, alphamed, /^......785048....$/],
  [new AlphamedUFR102(address), { temperature: 36.5 }, alphamed, /^....0d01016d....$/],
  [
    set(new AlphamedUFR102(address), { isInFahrenheit: true }),
    { temperature: 36.56 },
    alphamed,
    /^....150103d2....$/,
  ],
])('$name sends what it measured: %$', async (emulated, reading, at, frame) => {
  const device = emulated as EmulatedDevice;
  // Nobody has subscribed yet, so this stores the reading and switches the device on; the frame
  // leaves after the subscription.
  device.measure(reading);
  expect(await talkTo(device, at)).toEqual([expect.stringMatching(frame)]);
});

// The Fora commands end in a3 and the sum of all bytes before: 51 + 26 + a3 is 11a, so 1a. The
// glucose value 513 comes back as 0102, low byte first, but the weight 72.5 as 02d5, which is 725
// with the high byte first. The scales' records are longer than a notification of 20 bytes, so a
// second frame brings the other 14 or 8.
test.each([
  [new ForaDM30(address), { glucose: 513 }, control, '512600000000a31a', control, [/^51260102/]],
  [
    new ForaW310v4(address),
    { weight: 72.5 },
    control,
    '5171020000a367',
    control,
    [/^5171.{28}02d5.{4}$/, /^.{28}$/],
  ],
  [
    new ForaW550(address),
    { weight: 72.5 },
    control,
    '5171020000a367',
    control,
    [/^5171.{28}02d5.{4}$/, /^.{16}$/],
  ],
  [
    new AOJ20A(address),
    { temperature: 36.5 },
    place(standard('ffe0'), standard('ffe1')),
    'aa01c100000000c2',
    place(standard('ffe0'), standard('ffe2')),
    [/^.{8}0e42/],
  ],
  [
    new JpdFR409(address),
    { temperature: 36.6 },
    place(standard('fff0'), standard('fff3')),
    'aa01d10005',
    place(standard('fff0'), standard('fff2')),
    [/^.{4}0e4c/],
  ],
  [
    new BiolandG427B(address),
    { glucose: 300 },
    place(standard('1000'), standard('1002')),
    '5a0a031005020f213beb',
    place(standard('1000'), standard('1001')),
    [/^.{18}2c01..$/],
  ],
  [new XiaomiMIBCS2(address), { weight: 77 }, scale, '01ffffffff', scale, [/^..0100.{8}$/]],
  [
    new XiaomiMIBCS2(address),
    { weight: 77, impedance: 500 },
    scale,
    '02',
    scale,
    [/^0226.{14}f401283c$/, /^03$/],
  ],
])('$name answers: %$', async (emulated, reading, at, command, commandAt, frames) => {
  const device = emulated as EmulatedDevice;
  device.measure(reading);
  const expected = frames.map((frame) => expect.stringMatching(frame));
  expect(await talkTo(device, at, command, commandAt)).toEqual(expected);
  // To another command, it says nothing.
  device.measure(reading);
  // An empty list shows two things: the unknown command gets no answer, and the subscription alone
  // does not make the device send.
  expect(await talkTo(device, at, 'ff00', commandAt)).toEqual([]);
});

// The order of the patterns counts, and so does their number. They are open at the end, so the
// bytes after the last value are not compared.
test.each([
  [new LepuPC60FW(address), oxygen, lepu, ['^aa550f08..624800', '^aa550f07']],
  [
    new BerrymedPM6100(address),
    { ...pressure, ...oxygen, temperature: 36.7 },
    berrymed,
    ['^55aa..02..48', '^55aa..0300..78..50', '^55aa..04..6248', '^55aa..05..2407'],
  ],
])('$name tells its values by turns', async (emulated, reading, at, frames) => {
  const device = emulated as EmulatedDevice;
  device.measure(reading);
  expect(await talkTo(device, at)).toEqual(frames.map((frame) => expect.stringMatching(frame)));
});

test('an oximeter answers when it is asked, and goes off when it is told', async () => {
  const device = new ForaPO200(address);
  device.measure({ oxygen: 98, pulse: 72 });
  const frames: string[] = [];
  await device.connect({ notify: (_, bytes) => frames.push(hex(bytes)), lose: () => device.disconnected() });
  // This sends nothing yet: the oximeter keeps its reading back until the command for it has come
  // in this connection.
  await device.subscribe(control);
  const write = async (command: string) => {
    await device.write(control, Buffer.from(command, 'hex'), true);
    await aMoment();
  };
  await write('514702000000a33d');
  // The first frame has zeros for the values; the second holds 98 as 62 and 72 as 48.
  expect(frames).toEqual([expect.stringMatching(/^516100000000/), expect.stringMatching(/^516162014800/)]);
  // A frame with a wrong sum is no command.
  await write('515000000000a345');
  expect(device.isOn).toBe(true);
  // The right sum is 51 + 50 + a3 = 144, so 44; the frame before differed from it in the last byte
  // alone.
  await write('515000000000a344');
  expect(device).toMatchObject({ isOn: false, isConnected: false });
});

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { BluetoothDeviceTypeEnum } from '@/models/bluetooth_device_type';
import type { EmulatedDevice, Fault } from '../../simulator/devices/emulated_device';
import { ForaIR20, ForaIR21, ForaP30, ForaP80, ForaPO200 } from '../../simulator/devices/fora_devices';
import { ForaCommand } from './fora_device.model';
import { phoneNear, startDriver } from './testing/measuring_run';

const address = '02:00:00:00:00:80';
const turnOff = [0x51, 0x50, 0, 0, 0, 0, 0xa3, 0x44];

const monitors = {
  P80: {
    device: () => new ForaP80(address),
    model: BluetoothDeviceTypeEnum.foraP80,
    reading: { systolic: 120, diastolic: 80, pulse: 72 },
    records: [{ SYS: '120', DIAS: '80' }, { BHR: '72' }],
  },
  'P30 with a pressure above 255': {
    device: () => new ForaP30(address),
    model: BluetoothDeviceTypeEnum.foraP30,
    reading: { systolic: 260, diastolic: 140, pulse: 104 },
    records: [{ SYS: '260', DIAS: '140' }, { BHR: '104' }],
  },
  'P30 that measures in kPa': {
    device: () => Object.assign(new ForaP30(address), { isInKilopascal: true }),
    model: BluetoothDeviceTypeEnum.foraP30,
    reading: { systolic: 121, diastolic: 79, pulse: 72 },
    records: [{ SYS: '121', DIAS: '79' }, { BHR: '72' }],
  },
  'P30 that missed the pulse': {
    device: () => new ForaP30(address),
    model: BluetoothDeviceTypeEnum.foraP30,
    reading: { systolic: 120, diastolic: 80, pulse: Number.NaN },
    records: [{ SYS: '120', DIAS: '80' }],
  },
  PO200: {
    device: () => new ForaPO200(address),
    model: BluetoothDeviceTypeEnum.foraPO200,
    reading: { oxygen: 98, pulse: 72 },
    records: [{ BHR: '72' }, { BSO: '98' }],
  },
  IR20: {
    device: () => new ForaIR20(address),
    model: BluetoothDeviceTypeEnum.foraIR20,
    reading: { temperature: 36.5 },
    records: [{ BTV: '36.50' }],
  },
  'IR21 that measures in °F': {
    device: () => Object.assign(new ForaIR21(address), { isInFahrenheit: true }),
    model: BluetoothDeviceTypeEnum.foraIR21,
    reading: { temperature: 38.5 },
    records: [{ BTV: '38.50' }],
  },
};
const names = Object.keys(monitors) as (keyof typeof monitors)[];

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-07T08:05:30.123') }));
afterEach(() => void vi.useRealTimers());

function putOnDesk(name: keyof typeof monitors) {
  const { device: create, model, reading, records } = monitors[name];
  const device: EmulatedDevice = create();
  phoneNear(device);
  device.measure(reading);
  return { device, model, records };
}

const aMinute = () => vi.advanceTimersByTimeAsync(60_000);

test('commands are sent as the devices expect them', () => {
  const sent = Object.entries(ForaCommand).map(([name, bytes]) => [name, Buffer.from(bytes).toString('hex')]);
  expect(Object.fromEntries(sent)).toEqual({
    readRecordTime: '512500000000a319',
    readRecordValue: '512600000000a31a',
    readOximeter: '514702000000a33d',
    readScale: '5171020000a367',
    turnOff: '515000000000a344',
  });
});

test.each(names)('the %s is read once and switched off', async (name) => {
  const { device, model, records } = putOnDesk(name);
  const { driver, readings } = startDriver(device, model);
  await aMinute();
  expect(readings).toEqual(records);
  expect(driver).toMatchObject({ doneReading: true, status: 'disconnected' });
  expect(device.written.filter((bytes) => bytes[1] === 0x50)).toEqual([turnOff]);
  expect(device).toMatchObject({ isOn: false, isConnected: false });
});

test('a reading carries the local time and the registered address', async () => {
  const { device, model } = putOnDesk('IR20');
  const { driver } = startDriver(device, model);
  const reading = new Promise((resolve) => driver.measurementStream.listen(resolve));
  await aMinute();
  expect(await reading).toMatchObject({
    date: '2026-03-07T08:05:30.123',
    mac: '020000000080',
    manual: false,
  });
});

test.each([
  ['P30', 'P30 with a pressure above 255', { systolic: Number.NaN }],
  ['PO200', 'PO200', { oxygen: 0 }],
  ['IR20', 'IR20', { temperature: Number.NaN }],
] as const)('after a measurement that failed, the %s is waited for', async (_, name, failed) => {
  const { device, model, records } = putOnDesk(name);
  device.measure(failed);
  const { driver, readings } = startDriver(device, model);
  await aMinute();
  expect(readings).toEqual([]);
  expect(driver).toMatchObject({ doneReading: false, status: 'connected' });
  device.measure(monitors[name].reading);
  await aMinute();
  expect(readings).toEqual(records);
});

const mishaps: Fault['mishap'][] = ['loseLink', 'refuse', 'silence', 'damage'];

test.each(['P80', 'P30 with a pressure above 255', 'PO200', 'IR20'] as const)(
  'whatever happens to a packet, the %s delivers its reading whole or not at all',
  async (name) => {
    for (const mishap of mishaps) {
      let isStruck = true;
      for (let packet = 1; isStruck; packet += 1) {
        const { device, model, records } = putOnDesk(name);
        device.change({ fault: { packet, mishap } });
        const { driver, readings } = startDriver(device, model);
        await aMinute();
        isStruck = device.packets.length >= packet;
        const what = `${mishap} at packet ${packet}`;
        expect(readings, what).toEqual(driver.doneReading ? records : []);
        if (mishap === 'loseLink' && isStruck) expect(driver.status, what).toBe('disconnected');

        // The next attempt, which the person hardly notices.
        await driver.disconnect();
        await aMinute();
        expect(device.isConnected, what).toBe(false);
        if (driver.doneReading) continue;
        device.change({ fault: null });
        const next = startDriver(device, model);
        await aMinute();
        expect(next.readings, what).toEqual(records);
      }
    }
  },
);

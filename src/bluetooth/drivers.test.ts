import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { EmulatedDevice, Fault } from '../../simulator/devices/emulated_device';
import { ForaIR20, ForaIR21, ForaP30, ForaP80, ForaPO200 } from '../../simulator/devices/fora_devices';
import { ForaDM30, ForaGD82, ForaW310v4, ForaW550 } from '../../simulator/devices/fora_memory_devices';
import {
  AlphagomedU807,
  AlphamedUFR102,
  AOJ20A,
  BiolandG427B,
  JpdFR409,
} from '../../simulator/devices/single_frame_devices';
import {
  BerrymedBM1000C,
  BerrymedPM6100,
  LepuPC60FW,
  Nonin3230,
} from '../../simulator/devices/streaming_devices';
import { XiaomiMIBCS2 } from '../../simulator/devices/xiaomi_mibcs2';
import { BluetoothDeviceTypeEnum } from './bluetooth_device_type';
import { ForaCommand } from './fora/fora_device.model';
import { phoneNear, startDriver } from './testing/measuring_run';

const type = BluetoothDeviceTypeEnum;

const address = '02:00:00:00:00:80';
const pressure = { systolic: 120, diastolic: 80, pulse: 72 };
const oximetry = { oxygen: 98, pulse: 72 };
const oximetryRecords = [{ BSO: '98' }, { BHR: '72' }];

/** A device, how it is set up, what it measures, and what is delivered. */
const devices: Record<
  string,
  [BluetoothDeviceTypeEnum, () => EmulatedDevice, reading: object, records: object[]]
> = {
  P80: [type.foraP80, () => new ForaP80(address), pressure, [{ SYS: '120', DIAS: '80' }, { BHR: '72' }]],
  'P30 with a pressure above 255': [
    type.foraP30,
    () => new ForaP30(address),
    { systolic: 260, diastolic: 140, pulse: 104 },
    [{ SYS: '260', DIAS: '140' }, { BHR: '104' }],
  ],
  'P30 that measures in kPa': [
    type.foraP30,
    () => Object.assign(new ForaP30(address), { isInKilopascal: true }),
    { systolic: 121, diastolic: 79, pulse: 72 },
    [{ SYS: '121', DIAS: '79' }, { BHR: '72' }],
  ],
  'P30 that missed the pulse': [
    type.foraP30,
    () => new ForaP30(address),
    { ...pressure, pulse: Number.NaN },
    [{ SYS: '120', DIAS: '80' }],
  ],
  PO200: [type.foraPO200, () => new ForaPO200(address), oximetry, [{ BHR: '72' }, { BSO: '98' }]],
  IR20: [type.foraIR20, () => new ForaIR20(address), { temperature: 36.5 }, [{ BTV: '36.50' }]],
  'IR21 that measures in °F': [
    type.foraIR21,
    () => Object.assign(new ForaIR21(address), { isInFahrenheit: true }),
    { temperature: 38.5 },
    [{ BTV: '38.50' }],
  ],
  DM30: [type.foraDM30, () => new ForaDM30(address), { glucose: 513 }, [{ BGV: '513' }]],
  GD82: [type.foraGD82, () => new ForaGD82(address), { glucose: 96 }, [{ BGV: '96' }]],
  W310: [type.foraW310v4, () => new ForaW310v4(address), { weight: 72.5 }, [{ BWV: '72.5' }]],
  W550: [type.foraW550, () => new ForaW550(address), { weight: 131.2 }, [{ BWV: '131.20' }]],
  NONIN_3230: [type.nonin3230, () => new Nonin3230(address), oximetry, oximetryRecords],
  BM1000C: [type.berrymedBM1000C, () => new BerrymedBM1000C(address), oximetry, oximetryRecords],
  'BM1000C with a racing pulse': [
    type.berrymedBM1000C,
    () => new BerrymedBM1000C(address),
    { oxygen: 91, pulse: 163 },
    [{ BSO: '91' }, { BHR: '163' }],
  ],
  PC60FW: [type.lepuPC60FW, () => new LepuPC60FW(address), oximetry, oximetryRecords],
  'PM6100 with all its sensors': [
    type.berrymedPM6100,
    () => new BerrymedPM6100(address),
    { ...pressure, ...oximetry, temperature: 36.7 },
    [...oximetryRecords, { SYS: '120.0', DIAS: '80.0' }, { ECG: '16.0' }, { BTV: '36.7' }],
  ],
  'PM6100 with nothing but the clip': [
    type.berrymedPM6100,
    () => new BerrymedPM6100(address),
    { ...oximetry, systolic: Number.NaN, diastolic: Number.NaN, temperature: Number.NaN },
    [...oximetryRecords, { ECG: '16.0' }],
  ],
  MIBCS2: [
    type.xiaomiMIBCS2,
    () => new XiaomiMIBCS2(address),
    { weight: 77, impedance: 500 },
    [{ BWV: '77.00' }, { '???': '5000' }],
  ],
  'MIBCS2 in pounds, and with socks': [
    type.xiaomiMIBCS2,
    () => Object.assign(new XiaomiMIBCS2(address), { isInPounds: true }),
    { weight: 70, impedance: 0 },
    [{ BWV: '70.00' }],
  ],
  UFR102: [type.alphamedUFR102, () => new AlphamedUFR102(address), { temperature: 36.5 }, [{ BTV: '36.50' }]],
  'UFR102 that measures in °F': [
    type.alphamedUFR102,
    () => Object.assign(new AlphamedUFR102(address), { isInFahrenheit: true }),
    { temperature: 38.5 },
    [{ BTV: '38.50' }],
  ],
  AOJ20A: [type.aoj20a, () => new AOJ20A(address), { temperature: 36.5 }, [{ BTV: '36.50' }]],
  FR409: [type.jpdFR409, () => new JpdFR409(address), { temperature: 36.6 }, [{ BTV: '36.60' }]],
  U807: [
    type.alphagomedU807,
    () => new AlphagomedU807(address),
    pressure,
    [{ SYS: '120', DIAS: '80' }, { BHR: '72' }],
  ],
  G427B: [type.biolandG427B, () => new BiolandG427B(address), { glucose: 300 }, [{ BGV: '300.00' }]],
};
const names = Object.keys(devices);

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-07T08:05:30.123') }));
afterEach(() => void vi.useRealTimers());

/** A new device that has measured, beside a new phone. */
function putOnDesk(name: string) {
  const [model, create, reading, records] = devices[name];
  const device = create();
  phoneNear(device);
  device.measure(reading);
  return { device, model, reading, records };
}

const aMinute = () => vi.advanceTimersByTimeAsync(60_000);

test('commands are sent as the Fora devices expect them', () => {
  const sent = Object.entries(ForaCommand).map(([name, bytes]) => [name, Buffer.from(bytes).toString('hex')]);
  expect(Object.fromEntries(sent)).toEqual({
    readRecordTime: '512500000000a319',
    readRecordValue: '512600000000a31a',
    readOximeter: '514702000000a33d',
    readScale: '5171020000a367',
    turnOff: '515000000000a344',
  });
});

test.each(names)('the %s is read once and let go', async (name) => {
  const { device, model, records } = putOnDesk(name);
  const { driver, readings } = startDriver(device, model);
  await aMinute();
  expect(readings).toEqual(records);
  expect(driver).toMatchObject({ doneReading: true, status: 'disconnected' });
  expect(device.isConnected).toBe(false);
  const turnOffs = device.written.filter((bytes) => String(bytes) === String([...ForaCommand.turnOff]));
  expect([turnOffs.length, device.isOn]).toEqual(
    model.startsWith('FORA') ? [1, false] : [0, expect.anything()],
  );
});

test('a reading carries the local time and the registered address', async () => {
  const { device, model } = putOnDesk('IR20');
  const { driver } = startDriver(device, model);
  const reading = new Promise((resolve) => driver.measurementStream.listen(resolve));
  await aMinute();
  expect(await reading).toMatchObject([
    { date: '2026-03-07T08:05:30.123', mac: '020000000080', manual: false },
  ]);
});

test.each([
  ['P30 with a pressure above 255', { systolic: Number.NaN }],
  ['PO200', { oxygen: 0 }],
  ['IR20', { temperature: Number.NaN }],
  ['UFR102', { temperature: Number.NaN }],
  ['NONIN_3230', { oxygen: Number.NaN }],
  ['BM1000C', { oxygen: Number.NaN }],
  ['PC60FW', { oxygen: Number.NaN, pulse: Number.NaN }],
])('after a measurement that failed, the %s is waited for', async (name, failed) => {
  const { device, model, reading, records } = putOnDesk(name);
  device.measure(failed);
  const { driver, readings } = startDriver(device, model);
  await aMinute();
  expect(readings).toEqual([]);
  expect(driver).toMatchObject({ doneReading: false, status: 'connected' });
  device.measure(reading);
  await aMinute();
  expect(readings).toEqual(records);
});

const isPlain = (name: string) => !name.includes(' ');

const mishaps: Fault['mishap'][] = ['loseLink', 'refuse', 'silence', 'damage'];

test.each(names.filter(isPlain))(
  'whatever happens to a packet, the %s delivers its reading whole or not at all',
  async (name) => {
    for (const mishap of mishaps) {
      let isStruck = true;
      // What streams goes on with more of the same.
      for (let packet = 1; isStruck && packet <= 12; packet += 1) {
        const { device, model, reading, records } = putOnDesk(name);
        device.change({ fault: { packet, mishap } });
        const { driver, readings } = startDriver(device, model);
        await aMinute();
        isStruck = device.packets.length >= packet;
        const what = `${mishap} at packet ${packet}`;
        expect(readings, what).toEqual(driver.doneReading ? records : []);
        if (mishap === 'loseLink' && isStruck) expect(driver.status, what).toBe('disconnected');

        // The next attempt.
        await driver.disconnect();
        await aMinute();
        expect(device.isConnected, what).toBe(false);
        if (driver.doneReading) continue;
        device.change({ fault: null });
        if (!device.isOn) device.measure(reading);
        const next = startDriver(device, model);
        await aMinute();
        expect(next.readings, what).toEqual(records);
      }
    }
  },
);

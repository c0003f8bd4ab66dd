import type { Characteristic } from '@/platform/bluetooth/bluetooth_central';
import { EmulatedDevice, gattService } from './emulated_device';

const control: Characteristic = {
  service: '00001523-1212-efde-1523-785feabcd123',
  characteristic: '00001524-1212-efde-1523-785feabcd123',
};
const bloodPressure: Characteristic = {
  service: '00001810-0000-1000-8000-00805f9b34fb',
  characteristic: '00002a35-0000-1000-8000-00805f9b34fb',
};
const temperature: Characteristic = {
  service: '00001809-0000-1000-8000-00805f9b34fb',
  characteristic: '00002a1c-0000-1000-8000-00805f9b34fb',
};

const controlService = gattService(control.service, { [control.characteristic]: ['write', 'notify'] });

const checksum = (bytes: number[]) => bytes.reduce((sum, byte) => sum + byte, 0) & 0xff;

/** A frame of the device's own: its end differs from that of the phone's frames. */
function frame(code: number, ...data: number[]) {
  const bytes = [0x51, code, ...data, 0xa5];
  return [...bytes, checksum(bytes)];
}

/** The code of a command, or null for bytes that are none. */
function commandIn(bytes: number[]): number | null {
  const isCommand =
    bytes[0] === 0x51 && bytes.at(-2) === 0xa3 && bytes.at(-1) === checksum(bytes.slice(0, -1));
  return isCommand ? bytes[1] : null;
}

const lowAndHigh = (value: number) => [value & 0xff, (value >> 8) & 0xff];

/** Year in two bytes, month, day, hours, minutes, seconds. */
const timeStamp = (time = new Date()) => [
  ...lowAndHigh(time.getFullYear()),
  time.getMonth() + 1,
  time.getDate(),
  time.getHours(),
  time.getMinutes(),
  time.getSeconds(),
];

/** Two bytes: the low twelve bits count, the upper four say by which power of ten. */
function shortFloat(value: number, decimals = 0) {
  if (Number.isNaN(value)) return [0xff, 0x07];
  const digits = Math.round(value * 10 ** decimals);
  return lowAndHigh((digits & 0xfff) | ((-decimals & 0xf) << 12));
}

abstract class ForaDevice<Quantity extends string> extends EmulatedDevice<Quantity> {
  protected override answerWrite(_at: Characteristic, bytes: number[]) {
    const command = commandIn(bytes);
    if (command === 0x50) this.switchOff();
    else if (command !== null) this.answerCommand(command);
  }

  protected answerCommand(_command: number) {}
}

const pressureUnits = { systolic: 'mmHg', diastolic: 'mmHg', pulse: '/min' };

export class ForaP80 extends ForaDevice<'systolic' | 'diastolic' | 'pulse'> {
  name = 'FORA P80';
  reading = { systolic: 128, diastolic: 79, pulse: 68 };
  readonly units = pressureUnits;
  protected readonly services = [controlService];

  protected override tellReading() {
    const { systolic, diastolic, pulse } = this.reading;
    return this.notify(control, frame(0x43, 0, systolic, diastolic, pulse));
  }
}

export class ForaP30 extends ForaDevice<'systolic' | 'diastolic' | 'pulse'> {
  name = 'FORA P30';
  reading = { systolic: 134, diastolic: 84, pulse: 73 };
  readonly units = pressureUnits;
  /** How it is set up to show pressure, and so to send it. */
  isInKilopascal = false;
  protected readonly services = [
    controlService,
    gattService(bloodPressure.service, { [bloodPressure.characteristic]: ['notify'] }),
  ];

  protected override tellReading() {
    const { systolic, diastolic, pulse } = this.reading;
    const pressure = (mmHg: number) =>
      this.isInKilopascal ? shortFloat(mmHg / 7.50062, 1) : shortFloat(mmHg);
    const mean = (systolic + 2 * diastolic) / 3;
    // A time stamp and the pulse are there.
    const flags = 0x06 | Number(this.isInKilopascal);
    return this.notify(bloodPressure, [
      flags,
      ...[systolic, diastolic, mean].flatMap(pressure),
      ...timeStamp(),
      ...shortFloat(pulse),
    ]);
  }
}

export class ForaPO200 extends ForaDevice<'oxygen' | 'pulse'> {
  name = 'FORA PO200';
  reading = { oxygen: 97, pulse: 71 };
  readonly units = { oxygen: '%', pulse: '/min' };
  protected readonly services = [controlService];

  private isAsked = false;

  override disconnected() {
    this.isAsked = false;
    super.disconnected();
  }

  protected override async answerCommand(command: number) {
    if (command !== 0x47) return;
    this.isAsked = true;
    // The first answer comes before the finger has been read.
    await this.notify(control, frame(0x61, 0, 0, 0, 0));
    await this.tellReading();
  }

  protected override async tellReading() {
    const { oxygen, pulse } = this.reading;
    if (this.isAsked) await this.notify(control, frame(0x61, oxygen, 1, pulse, 0));
  }
}

abstract class ForaThermometer extends ForaDevice<'temperature'> {
  reading = { temperature: 36.6 };
  readonly units = { temperature: '°C' };
  /** How it is set up to show temperatures, and so to send them. */
  isInFahrenheit = false;
  protected readonly services = [
    controlService,
    gattService(temperature.service, { [temperature.characteristic]: ['notify'] }),
  ];

  protected override tellReading() {
    const celsius = this.reading.temperature;
    const shown = Math.round((this.isInFahrenheit ? celsius * 1.8 + 32 : celsius) * 10);
    const digits = Number.isNaN(shown) ? [0xff, 0xff, 0x7f, 0] : [...lowAndHigh(shown), shown >> 16, 0xff];
    const measuredInTheEar = 3;
    // A time stamp and the place of the body are there.
    const flags = 0x06 | Number(this.isInFahrenheit);
    return this.notify(temperature, [flags, ...digits, ...timeStamp(), measuredInTheEar]);
  }
}

export class ForaIR20 extends ForaThermometer {
  name = 'FORA IR20';
}

export class ForaIR21 extends ForaThermometer {
  name = 'FORA IR21';
}

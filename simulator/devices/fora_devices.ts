/*
 * Emulates the Fora devices that tell a reading as soon as it is there: blood pressure meters, an
 * oximeter and ear thermometers. The base class calls tellReading after a subscription and after
 * each measurement while somebody is subscribed; the classes here turn the reading into bytes and
 * notify. Some use the family's own frames on the control characteristic, others the standard
 * Bluetooth services, and then the control service is there for the command that switches them
 * off.
 */
import type { Characteristic } from '@/platform/bluetooth/bluetooth_central';
import { lowAndHigh, shortFloat, standard } from './bytes';
import { gattService } from './emulated_device';
import { control, controlService, ForaDevice, frame } from './fora_device';

const bloodPressure: Characteristic = { service: standard('1810'), characteristic: standard('2a35') };
const temperature: Characteristic = { service: standard('1809'), characteristic: standard('2a1c') };

/** Year in two bytes, month, day, hours, minutes, seconds. */
const timeStamp = (time = new Date()) => [
  ...lowAndHigh(time.getFullYear()),
  time.getMonth() + 1,
  time.getDate(),
  time.getHours(),
  time.getMinutes(),
  time.getSeconds(),
];

const pressureUnits = { systolic: 'mmHg', diastolic: 'mmHg', pulse: '/min' };

export class ForaP80 extends ForaDevice<'systolic' | 'diastolic' | 'pulse'> {
  name = 'FORA P80';
  reading = { systolic: 128, diastolic: 79, pulse: 68 };
  readonly units = pressureUnits;
  protected readonly services = [controlService];

  /**
   * Each value has a single byte in this frame, so 255 is the highest that arrives whole.
   */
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
    // 120 mmHg makes 15.999 kPa, sent as 160 with the exponent -1: a0 f0. In mmHg the exponent is
    // 0 and the value is rounded to a whole number.
    const pressure = (mmHg: number) =>
      this.isInKilopascal ? shortFloat(mmHg / 7.50062, 1) : shortFloat(mmHg);
    // The diastolic value counts twice: 120 over 80 gives 93.3. If either value is not a number,
    // neither is the mean.
    const mean = (systolic + 2 * diastolic) / 3;
    // A time stamp and the pulse are there.
    const flags = 0x06 | Number(this.isInKilopascal);
    // The flags say how to read the rest: bit 0 is the unit, bits 1 and 2 announce the time stamp
    // and the pulse, which must follow in this order.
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

  /**
   * Holds for one connection: once asked, the device also sends each later measurement without
   * another command.
   */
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
    // Awaiting the empty answer first keeps the two frames in order even when packets are delayed.
    await this.tellReading();
  }

  protected override async tellReading() {
    const { oxygen, pulse } = this.reading;
    // The base class calls this right after a subscription too, when no command has come yet; then
    // nothing may be sent.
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
    // Three bytes of digits, the lowest first, then the exponent: 0xff is -1, for tenths. So 36.5
    // becomes 365, sent as 6d 01 00 ff. A failed measurement has the standard's special value for
    // no number, with the exponent 0.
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

/*
 * Simulates thermometers, a blood pressure meter and a glucose meter that give their whole result
 * in one notification. Two of them send it from tellReading without waiting for a command; the
 * other three extend AskedDevice and answer only a write that equals their command. Each frame is
 * built from this.reading at the moment of sending. hasToldAll is set after the awaited notify, so
 * a notify that fails leaves it as it was.
 */
import type { Characteristic } from '@/platform/bluetooth/bluetooth_central';
import { highAndLow, lowAndHigh, standard, sumOf } from './bytes';
import { EmulatedDevice, gattService } from './emulated_device';

const at = (service: string, characteristic: string): Characteristic => ({
  service: standard(service),
  characteristic: standard(characteristic),
});

/**
 * Comparing the arrays with === would compare identity, so their text is compared: [170, 1]
 * becomes "170,1". Length and order have to match too.
 */
const is = (bytes: number[], command: number[]) => String(bytes) === String(command);

const alphamed = at('fff0', 'fff1');
/**
 * Shared by the next two devices, so a phone can tell them apart by name or frame, but not by
 * service.
 */
const alphamedService = gattService(alphamed.service, { [alphamed.characteristic]: ['notify'] });

export class AlphamedUFR102 extends EmulatedDevice<'temperature'> {
  name = 'UFR102';
  reading = { temperature: 36.6 };
  readonly units = { temperature: '°C' };
  /** How it is set up to show temperatures, and so to send them. */
  isInFahrenheit = false;
  /** It was pointed at a thing, not at a person. */
  isInObjectMode = false;
  protected readonly services = [alphamedService];

  protected override async tellReading() {
    const { temperature } = this.reading;
    // Tenths of a degree: 36.6 gives 366, or in Fahrenheit 97.88 and so 979. NaN stays NaN here.
    const shown = Math.round((this.isInFahrenheit ? temperature * 1.8 + 32 : temperature) * 10);
    // Object mode is looked at first, so it gives 0 even when there is no value.
    const outcome = this.isInObjectMode ? 0 : Number.isNaN(shown) ? 0x81 : 1;
    const unit = this.isInFahrenheit ? 0x15 : 0x0d;
    // A missing value is sent as 0, which keeps the length of the frame; outside object mode the
    // outcome 0x81 tells it from a real 0.
    await this.notify(alphamed, [0xaa, 0x06, unit, outcome, ...highAndLow(shown || 0), 0, 0x55]);
    this.hasToldAll = true;
  }
}

export class AlphagomedU807 extends EmulatedDevice<'systolic' | 'diastolic' | 'pulse'> {
  name = 'U807';
  reading = { systolic: 131, diastolic: 83, pulse: 69 };
  readonly units = { systolic: 'mmHg', diastolic: 'mmHg', pulse: '/min' };
  protected readonly services = [alphamedService];

  protected override async tellReading() {
    const { systolic, diastolic, pulse } = this.reading;
    // Each value has one byte, so the frame has no room for one above 255.
    await this.notify(alphamed, [0xaa, 0x06, 0, systolic, diastolic, pulse, 0, 0x55]);
    this.hasToldAll = true;
  }
}

/** A device that answers one command, which comes to one characteristic, at another. */
abstract class AskedDevice<Quantity extends string> extends EmulatedDevice<Quantity> {
  protected abstract readonly answersAt: Characteristic;
  protected abstract readonly command: number[];
  protected abstract answer(): number[];

  protected override async answerWrite(_at: Characteristic, bytes: number[]) {
    // The characteristic written to is not looked at, only the bytes. Any other command gets no
    // answer and leaves hasToldAll alone.
    if (!is(bytes, this.command)) return;
    await this.notify(this.answersAt, this.answer());
    this.hasToldAll = true;
  }
}

export class AOJ20A extends AskedDevice<'temperature'> {
  name = 'AOJ-20A';
  reading = { temperature: 36.8 };
  readonly units = { temperature: '°C' };
  protected readonly answersAt = at('ffe0', 'ffe1');
  protected readonly command = [0xaa, 0x01, 0xc1, 0, 0, 0, 0, 0xc2];
  protected readonly services = [
    gattService(standard('ffe0'), { [standard('ffe1')]: ['notify'], [standard('ffe2')]: ['write'] }),
  ];

  protected answer() {
    // Hundredths of a degree: 36.8 gives 3680. The product can miss the whole number by a
    // floating-point remainder, hence the rounding.
    const body = [0x01, 0xc1, 0, ...highAndLow(Math.round(this.reading.temperature * 100)), 0];
    // The sum leaves out the leading 0xaa.
    return [0xaa, ...body, sumOf(body)];
  }
}

export class JpdFR409 extends AskedDevice<'temperature'> {
  name = 'JPD-FR409';
  reading = { temperature: 36.9 };
  readonly units = { temperature: '°C' };
  protected readonly answersAt = at('fff0', 'fff3');
  protected readonly command = [0xaa, 0x01, 0xd1, 0, 0x05];
  protected readonly services = [
    gattService(standard('fff0'), { [standard('fff3')]: ['notify'], [standard('fff2')]: ['write'] }),
  ];

  protected answer() {
    // There is no sum in this frame; it ends in a fixed 0x05, as the command does.
    return [0xaa, 0xd1, ...highAndLow(Math.round(this.reading.temperature * 100)), 0, 0x05];
  }
}

export class BiolandG427B extends AskedDevice<'glucose'> {
  name = 'Bioland-BGM';
  reading = { glucose: 105 };
  readonly units = { glucose: 'mg/dL' };
  protected readonly answersAt = at('1000', '1002');
  protected readonly command = [0x5a, 0x0a, 0x03, 0x10, 0x05, 0x02, 0x0f, 0x21, 0x3b, 0xeb];
  protected readonly services = [
    gattService(standard('1000'), { [standard('1002')]: ['notify'], [standard('1001')]: ['write'] }),
  ];

  protected answer() {
    const now = new Date();
    // Local time of the answer, not of a measurement. getMonth counts from 0, hence the 1 added.
    const time = [now.getMonth() + 1, now.getDate(), now.getHours(), now.getMinutes(), now.getSeconds()];
    const bytes = [0x55, 0x0c, 0x03, ...time, 0, ...lowAndHigh(this.reading.glucose)];
    // Here the sum takes in the first byte too.
    return [...bytes, sumOf(bytes)];
  }
}

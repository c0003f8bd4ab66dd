/*
 * Simulates oximeters and a patient monitor that repeat their current values until they are
 * switched off or the phone is gone. StreamingDevice owns the loop and its pace, and each device
 * supplies tellNow, which sends one round of frames. The values are read anew in each round, so a
 * changed reading shows in the next one. NaN stands for a value that is not being measured, and
 * most frames put a fixed number in its place.
 */
import type { Characteristic } from '@/platform/bluetooth/bluetooth_central';
import { pause } from '@/utils/waiting';
import { lowAndHigh, shortFloat, standard, sumOf } from './bytes';
import { EmulatedDevice, gattService } from './emulated_device';

/** A device that goes on telling what it sees, as long as it is on and the phone listens. */
abstract class StreamingDevice<Quantity extends string> extends EmulatedDevice<Quantity> {
  /**
   * The type is written out because a readonly 1000 would otherwise have the literal type 1000,
   * and a subclass could not set 500.
   */
  protected readonly periodMs: number = 1000;
  private round = 0;

  protected abstract tellNow(): Promise<void>;

  protected override async tellReading() {
    this.round += 1;
    // Every call takes a new number, and a loop goes on only while its own is the latest. Without
    // this, a second call would leave two loops sending side by side. The older loop notices after
    // its pause, so it sends no further round.
    const { round } = this;
    while (this.round === round && this.isOn && this.isConnected) {
      await this.tellNow();
      // The pause begins when the round has been sent, so rounds are periodMs apart plus the time
      // of sending.
      await pause(this.periodMs);
    }
  }
}

/**
 * Three devices start with this same object, so a change made to it in place would show in all of
 * them.
 */
const oximetry = { oxygen: 97, pulse: 71 };
const oximetryUnits = { oxygen: '%', pulse: '/min' };

const continuousOximetry: Characteristic = { service: standard('1822'), characteristic: standard('2a5f') };

export class Nonin3230 extends StreamingDevice<'oxygen' | 'pulse'> {
  name = 'Nonin3230';
  reading = oximetry;
  readonly units = oximetryUnits;
  /** It holds its values for final. */
  isSure = false;
  protected readonly services = [
    gattService(continuousOximetry.service, { [continuousOximetry.characteristic]: ['notify'] }),
  ];

  protected tellNow() {
    const values = [shortFloat(this.reading.oxygen), shortFloat(this.reading.pulse)].flat();
    // The same pair of oxygen and pulse fills all three places, so the normal, fast and slow
    // values never differ.
    const normalFastAndSlow = [...values, ...values, ...values];
    const status = [0x20, Number(this.isSure)];
    return this.notify(continuousOximetry, [0x1f, ...normalFastAndSlow, ...status, 0, 0, 0, 0x10, 0]);
  }
}

const berrymed: Characteristic = {
  service: '49535343-fe7d-4ae5-8fa9-9fafd205e455',
  characteristic: '49535343-1e4d-4bd9-ba61-23c647249616',
};
const berrymedService = gattService(berrymed.service, { [berrymed.characteristic]: ['notify'] });

export class BerrymedBM1000C extends StreamingDevice<'oxygen' | 'pulse'> {
  name = 'BerryMed';
  reading = oximetry;
  readonly units = oximetryUnits;
  protected override readonly periodMs = 500;
  protected readonly services = [berrymedService];

  protected tellNow() {
    const { oxygen, pulse } = this.reading;
    const wave = [30, 42, 55, 61];
    // One missing value is enough to mark all the samples as lost, even if the other is there.
    const isLost = Number.isNaN(oxygen) || Number.isNaN(pulse);
    const sampleOf = (height: number) =>
      isLost ? [0x8f, 0, 0x40, 0x7f, 0x7f] : [0x86, height, ((pulse >> 1) & 0x40) | 5, pulse & 0x7f, oxygen];
    // Each height of the wave gives one sample of five bytes, so a notification has 20. The pulse
    // is split: its low seven bits have their own byte, and its eighth bit becomes 0x40 in the
    // byte before. A pulse of 150 gives 0x45 and 22, and 128 + 22 is 150 again.
    return this.notify(berrymed, wave.flatMap(sampleOf));
  }
}

const lepu: Characteristic = {
  service: '6e400001-b5a3-f393-e0a9-e50e24dcca9e',
  characteristic: '6e400003-b5a3-f393-e0a9-e50e24dcca9e',
};

export class LepuPC60FW extends StreamingDevice<'oxygen' | 'pulse'> {
  name = 'PC-60F';
  reading = oximetry;
  readonly units = oximetryUnits;
  protected readonly services = [gattService(lepu.service, { [lepu.characteristic]: ['notify'] })];

  protected async tellNow() {
    const { oxygen, pulse } = this.reading;
    const frame = (kind: number, ...data: number[]) => {
      const bytes = [0xaa, 0x55, 0x0f, kind, ...data];
      // The sum covers the whole frame, its two leading bytes included.
      return [...bytes, sumOf(bytes)];
    };
    // Without a finger the values are zero.
    const [spo2, ...rate] = [oxygen || 0, ...lowAndHigh(pulse || 0)];
    await this.notify(lepu, frame(0x08, 0x01, spo2, ...rate, 0x1e, 0, 0xc0));
    // Sent after the values in every round, with the same content whatever the reading is.
    await this.notify(lepu, frame(0x07, 0x02, 0x20, 0x35, 0x48, 0x3a, 0x25));
  }
}

type VitalSigns = 'oxygen' | 'pulse' | 'systolic' | 'diastolic' | 'temperature';

/** What is not a number is not being measured: no cuff, no clip, no probe. */
export class BerrymedPM6100 extends StreamingDevice<VitalSigns> {
  name = 'PM6100';
  reading = { oxygen: 97, pulse: 71, systolic: 124, diastolic: 78, temperature: 36.7 };
  readonly units = { ...oximetryUnits, systolic: 'mmHg', diastolic: 'mmHg', temperature: '°C' };
  /** The cuff is being inflated. */
  isCuffBusy = false;
  protected readonly services = [berrymedService];

  protected async tellNow() {
    const { oxygen, pulse, systolic, diastolic, temperature } = this.reading;
    // The diastolic pressure counts twice: 124 and 78 give 280 / 3, rounded to 93. If either is
    // NaN, so is the mean, and it is sent as 0.
    const mean = Math.round((systolic + 2 * diastolic) / 3);
    // Whole degrees and tenths are sent apart: 36.7 gives 367, then 36 and 7. NaN becomes 0 and 0.
    const tenths = Math.round(temperature * 10) || 0;
    const breaths = 16;
    await this.tell(2, 0, pulse || 0, breaths);
    await this.tell(3, this.isCuffBusy ? 0x04 : 0, 0, systolic || 0, mean || 0, diastolic || 0);
    // A missing value is 127 here, while the frame of kind 2 has 0 for a missing pulse.
    await this.tell(4, 0, oxygen || 127, pulse || 127);
    await this.tell(5, 0, Math.floor(tenths / 10), tenths % 10);
  }

  private tell(kind: number, ...data: number[]) {
    // The length counts itself, the kind, the data and the closing check byte. With a pulse of 71,
    // the frame of kind 2 has the body 6, 2, 0, 71, 16, whose sum is 95, so it closes with 160.
    // The leading 0x55 and 0xaa are in neither the length nor the sum.
    const body = [data.length + 3, kind, ...data];
    return this.notify(berrymed, [0x55, 0xaa, ...body, 255 - sumOf(body)]);
  }
}

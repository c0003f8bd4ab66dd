import { mean } from '@/utils/mean';
import { AveragingDeviceModel } from './averaging_device.model';
import type { Reading } from './generic_device.model';
import { readShortFloat } from './ieee_11073';
import { UuidHandler } from './uuid_handler';

interface Oximetry {
  spo2: number;
  pulseRate: number;
}

const readingsOf = ({ spo2, pulseRate }: Oximetry): Reading[] => [
  { BSO: spo2.toFixed(0) },
  { BHR: pulseRate.toFixed(0) },
];

/** A finger clip that goes on telling what it sees. The readings of a quiet while are averaged. */
abstract class AveragingOximeterModel extends AveragingDeviceModel {
  private found: Oximetry[] = [];

  protected add(reading: Oximetry) {
    this.found.push(reading);
    this.openWindow();
  }

  /** The finger has moved: what was found before counts no more. */
  protected startAnew() {
    this.found = [];
    this.closeWindow();
  }

  protected average(): Reading[] {
    return readingsOf({
      spo2: mean(this.found.map(({ spo2 }) => spo2)),
      pulseRate: mean(this.found.map(({ pulseRate }) => pulseRate)),
    });
  }
}

/** It tells normal, fast and slow averages of its own, and when it is sure of them. */
export class Nonin3230Model extends AveragingOximeterModel {
  protected readonly averagingWindow = 10_000;
  protected readonly source = {
    service: UuidHandler.pulseOxymeterService,
    characteristic: UuidHandler.pulseOxymeterContinuousCharacteristic,
  };

  protected decode(frame: Uint8Array): Reading[] | null {
    if (frame.length < 20) return null;
    const [spo2, pulseRate, ...others] = [1, 3, 5, 7, 9, 11].map((offset) => readShortFloat(frame, offset));
    if (spo2 === null || pulseRate === null) return null;
    const isFullyQualified = (frame[14] & 1) === 1;
    if (isFullyQualified) return readingsOf({ spo2, pulseRate });
    if (others.includes(null)) this.startAnew();
    else this.add({ spo2, pulseRate });
    return null;
  }
}

/** Each frame holds four samples of five bytes. */
export class BerrymedBM1000CModel extends AveragingOximeterModel {
  protected readonly averagingWindow = 7_000;
  protected readonly source = {
    service: UuidHandler.berrymedBM1000cService,
    characteristic: UuidHandler.berrymedBM1000cCharacteristic,
  };

  protected decode(frame: Uint8Array): Reading[] | null {
    if (frame.length < 20) return null;
    const samples = [0, 5, 10, 15].map((start) => frame.subarray(start, start + 5));
    if (samples.some(isWithoutReading)) this.startAnew();
    else {
      this.add({
        spo2: mean(samples.map(([, , , , spo2]) => spo2)),
        pulseRate: mean(samples.map(pulseRateOf)),
      });
    }
    return null;
  }
}

/** Seven bits; the eighth, for a pulse above 127, is among the flags of the byte before. */
const pulseRateOf = ([, , flags, low]: Uint8Array) => low + ((flags & 0x40) << 1);

const isWithoutReading = (sample: Uint8Array) =>
  sample[0] === 0x8f || sample[4] === 127 || pulseRateOf(sample) === 255;

export class LepuPC60FWModel extends AveragingOximeterModel {
  protected readonly averagingWindow = 30_000;
  protected readonly source = {
    service: UuidHandler.lepuService,
    characteristic: UuidHandler.lepuCharacteristic,
  };

  protected decode(frame: Uint8Array): Reading[] | null {
    if (frame[2] !== 0x0f || frame[3] !== 0x08 || frame.length < 8) return null;
    const [spo2, pulseRate] = [frame[5], frame[6] + 256 * frame[7]];
    // Without a finger both are zero.
    if (spo2 > 0 && pulseRate > 0) this.add({ spo2, pulseRate });
    return null;
  }
}

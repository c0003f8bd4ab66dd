import { mean } from '@/utils/mean';
import { AveragingDeviceModel } from './averaging_device.model';
import type { Reading } from './generic_device.model';
import { UuidHandler } from './uuid_handler';

enum Kind {
  ecg = 2,
  bloodPressure = 3,
  oxygen = 4,
  temperature = 5,
}

/** The values in a frame of each kind. Null while the cuff, the clip or the probe has measured nothing. */
const readers: Record<number, (frame: Uint8Array) => number[] | null> = {
  [Kind.ecg]: (frame) => [frame[5], frame[6]],
  [Kind.bloodPressure](frame) {
    const [status, systolic, diastolic] = [frame[4], frame[6], frame[8]];
    return (status & 0x3c) === 0 && systolic > 0 && diastolic > 0 ? [systolic, diastolic] : null;
  },
  [Kind.oxygen](frame) {
    const [oxygen, pulse] = [frame[5], frame[6]];
    return oxygen >= 1 && oxygen <= 100 && pulse !== 127 ? [oxygen, pulse] : null;
  },
  [Kind.temperature](frame) {
    const temperature = frame[5] + frame[6] / 10;
    return temperature > 0 ? [temperature] : null;
  },
};

/** A monitor of several vital signs, which tells by turns what each of its sensors sees. */
export class BerrymedPM6100Model extends AveragingDeviceModel {
  protected readonly averagingWindow = 7_000;
  protected readonly source = {
    service: UuidHandler.berrymedBM1000cService,
    characteristic: UuidHandler.berrymedBM1000cCharacteristic,
  };
  private readonly found = new Map<Kind, number[][]>();

  protected decode(frame: Uint8Array): null {
    if (frame[0] !== 0x55 || frame[1] !== 0xaa) return null;
    const kind = frame[3];
    const values = readers[kind]?.(frame);
    // A frame that was cut short has values that are no numbers.
    if (values?.every(Number.isFinite)) this.found.set(kind, [...(this.found.get(kind) ?? []), values]);
    this.openWindow();
    return null;
  }

  protected average(): Reading[] {
    const readings: Reading[] = [];
    const oxygen = this.averageOf(Kind.oxygen, 0);
    if (oxygen) readings.push({ BSO: oxygen[0] }, { BHR: oxygen[1] });
    const bloodPressure = this.averageOf(Kind.bloodPressure, 1);
    if (bloodPressure) readings.push({ SYS: bloodPressure[0], DIAS: bloodPressure[1] });
    const ecg = this.averageOf(Kind.ecg, 1);
    if (ecg) readings.push({ ECG: ecg });
    // The probe is still warming up when it tells the first ones.
    const temperature = this.found.get(Kind.temperature)?.at(-1);
    if (temperature) readings.push({ BTV: temperature[0].toFixed(1) });
    return readings;
  }

  private averageOf(kind: Kind, decimals: number): string[] | undefined {
    const found = this.found.get(kind);
    return found?.[0].map((_, position) => mean(found.map((values) => values[position])).toFixed(decimals));
  }
}

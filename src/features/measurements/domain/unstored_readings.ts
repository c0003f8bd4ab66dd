import type { MeasurementDataModel } from '@/models/measurement_data.model';
import { isIn } from '../data/add_measurement_helper';

type Readings = readonly MeasurementDataModel[];

interface Delivery {
  readings: Readings;
  /** Lets their device forget them. */
  onSafe: () => void;
}

/** What the phone could not store, as when it has no room left. Only sending saves it. */
export class UnstoredReadings {
  private deliveries: readonly Delivery[] = [];

  add(readings: Readings, onSafe: () => void) {
    this.deliveries = [...this.deliveries, { readings, onSafe }];
  }

  /** These were stored after all, or the server holds them. */
  settle(safe: Readings) {
    if (this.deliveries.length === 0) return;
    const isSafe = isIn(safe);
    const left = this.deliveries.map(({ readings, onSafe }) => ({
      readings: readings.filter((reading) => !isSafe(reading)),
      onSafe,
    }));
    this.deliveries = left.filter(({ readings }) => readings.length > 0);
    for (const { readings, onSafe } of left) if (readings.length === 0) onSafe();
  }

  isAmong(listed: Readings) {
    if (this.deliveries.length === 0) return false;
    const isListed = isIn(listed);
    return this.deliveries.some(({ readings }) => readings.some(isListed));
  }

  forget() {
    this.deliveries = [];
  }
}

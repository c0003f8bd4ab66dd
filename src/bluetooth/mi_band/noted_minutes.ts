import { addMinutes } from 'date-fns';
import { mean } from '@/utils/mean';
import type { DatedReading } from '../generic_device.model';

/** What a band has noted of one minute. */
export interface NotedMinute {
  readonly time: Date;
  readonly kind: number;
  /** How much its wearer moved. */
  readonly intensity: number;
  readonly steps: number;
  readonly heartRate: number;
  /** What only some models note. */
  readonly more: Uint8Array;
}

/** The nights that were found, each by its end. */
export interface Nights {
  readonly readings: readonly DatedReading[];
  /** The first minute of a night that still lasts, or that may turn out to be one. */
  readonly openSince: Date | undefined;
}

/** In minutes: so many are told as one reading. */
export const window = { steps: 11, heartRate: 61 };

export const minutesOf = (bytes: Uint8Array, start: Date, bytesPerMinute: number) =>
  Array.from({ length: bytes.length / bytesPerMinute }, (_, index): NotedMinute => {
    const sample = bytes.subarray(index * bytesPerMinute, (index + 1) * bytesPerMinute);
    const [kind, intensity, steps, heartRate] = sample;
    return { time: addMinutes(start, index), kind, intensity, steps, heartRate, more: sample.subarray(4) };
  });

export function heartRatesIn(
  minutes: readonly NotedMinute[],
  textOf: (rate: number) => string,
): DatedReading[] {
  return inParts(minutes, window.heartRate).flatMap((part) => {
    const counted = part.filter(({ heartRate }) => heartRate > 10 && heartRate < 255);
    if (counted.length === 0) return [];
    const rate = mean(counted.map(({ heartRate }) => heartRate));
    const date = new Date(mean(counted.map(({ time }) => time.getTime())));
    return { reading: { BHR: textOf(rate) }, date };
  });
}

/** Those of the last minutes are told as of now. */
export function stepsIn(minutes: readonly NotedMinute[]): DatedReading[] {
  return inParts(minutes, window.steps).flatMap((part) => {
    const steps = part.reduce((sum, minute) => sum + minute.steps, 0);
    if (steps === 0) return [];
    const isWhole = part.length === window.steps;
    return { reading: { BSC: String(steps) }, date: isWhole ? part[part.length - 1].time : new Date() };
  });
}

const inParts = (minutes: readonly NotedMinute[], length: number) =>
  Array.from({ length: Math.ceil(minutes.length / length) }, (_, part) =>
    minutes.slice(part * length, (part + 1) * length),
  );

import { ecb } from '@noble/ciphers/aes.js';
import { pause } from '@/utils/waiting';
import { lowAndHigh, standard } from './bytes';
import { EmulatedDevice } from './emulated_device';

/** A characteristic with a number of the bands' maker. */
export const own = (number: string) => `0000${number}-0000-3512-2118-0009af100700`;

export const clock = { service: standard('fee0'), characteristic: standard('2a2b') };
export const control = { service: standard('fee0'), characteristic: own('0004') };
export const data = { service: standard('fee0'), characteristic: own('0005') };

/** Each block of 16 bytes on its own. */
export const encrypted = (bytes: readonly number[], key: readonly number[]) => [
  ...ecb(new Uint8Array(key), { disablePadding: true }).encrypt(new Uint8Array(bytes)),
];

const minuteMs = 60_000;
const frameLength = 16;
/** Between them a phone has time for other things. */
const framesAtOnce = 8;

/** In local time, to the minute: how bands write dates. */
export const localTime = (date: Date) => [
  ...lowAndHigh(date.getFullYear()),
  date.getMonth() + 1,
  date.getDate(),
  date.getHours(),
  date.getMinutes(),
];

export const dateOf = ([low, high, month, day, hour, minute]: readonly number[]) =>
  new Date(low + 256 * high, month - 1, day, hour, minute);

export const fourBytes = (value: number) => [...lowAndHigh(value), ...lowAndHigh(value >>> 16)];

/** A fitness band notes every minute what its wearer does, and keeps its notes. */
export abstract class NotingBand<Quantity extends string> extends EmulatedDevice<Quantity> {
  /** The bytes of each minute; the latest is the one before `notedUntil`. */
  minutes: readonly (readonly number[])[] = [];
  notedUntil = 0;

  /** In place of what it noted before. The last of the minutes has just ended. */
  note(minutes: readonly (readonly number[])[]) {
    this.minutes = minutes;
    this.notedUntil = Math.floor(Date.now() / minuteMs) * minuteMs;
  }

  /** Ends when everything has been sent, or when the phone has gone; it may have come back since. */
  protected async sendFrames(content: readonly number[]) {
    const { packets } = this;
    for (let sent = 0; sent < content.length && this.packets === packets; sent += frameLength) {
      const count = sent / frameLength;
      await this.notify(data, [count & 0xff, ...content.slice(sent, sent + frameLength)]);
      if (count % framesAtOnce === framesAtOnce - 1) await pause(0);
    }
  }

  protected minutesSince(date: Date) {
    const count = Math.min(this.minutes.length, Math.max(0, (this.notedUntil - date.getTime()) / minuteMs));
    return {
      minutes: this.minutes.slice(this.minutes.length - count),
      start: new Date(this.notedUntil - count * minuteMs),
    };
  }
}

/** Each minute of a walk, with its steps. */
export const walkOf = <Minute>(steps: number, minuteOf: (steps: number) => Minute, minutes = 60): Minute[] =>
  Array.from({ length: minutes }, (_, minute) => {
    const stepsUntil = (end: number) => Math.floor((steps * end) / minutes);
    return minuteOf(stepsUntil(minute + 1) - stepsUntil(minute));
  });

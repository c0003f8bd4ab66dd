import { getISODay } from 'date-fns';

// What the fitness bands of one maker are told about the time and about who wears them.

const lowAndHigh = (value: number) => [value & 0xff, value >> 8];

/** In local time. The last byte is the time zone in quarters of an hour, of which only full hours count. */
export function convertDateToByteList(date: Date, { withSeconds = false } = {}): Uint8Array {
  const secondsAndDay = [date.getSeconds(), getISODay(date), 0];
  const hoursFromUtc = Math.trunc(-date.getTimezoneOffset() / 60);
  return new Uint8Array([
    ...lowAndHigh(date.getFullYear()),
    date.getMonth() + 1,
    date.getDate(),
    date.getHours(),
    date.getMinutes(),
    ...(withSeconds ? secondsAndDay : []),
    0,
    hoursFromUtc * 4,
  ]);
}

/** To the minute. */
export function convertByteListToDate(bytes: Uint8Array, offset: number): Date {
  const [low, high, month, day, hour, minute] = bytes.subarray(offset);
  return new Date(low + 256 * high, month - 1, day, hour, minute);
}

/** The same for every wearer: the band itself draws conclusions from it, which nobody reads. */
export function getUserInfo(): Uint8Array {
  const born = [...lowAndHigh(2000), 1, 1];
  const sex = 0;
  const heightInCm = lowAndHigh(175);
  const weightInGramsBy5 = lowAndHigh(18_000);
  const wearer = [0x4e, 0x61, 0xbc, 0x00];
  return new Uint8Array([0x4f, 0, 0, ...born, sex, ...heightInCm, ...weightInGramsBy5, ...wearer]);
}

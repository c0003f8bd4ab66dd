import { getISODay } from 'date-fns';
import type { MeasurementDeviceModel } from '@/models/measurement_device.model';
import { ByteUtils } from '../utils/byte_utils';

// What the fitness bands of one maker are told about the time and about who wears them.

/** The key of a single band, which the server has for the phone: "0x" and 32 digits. Null without one. */
export function getSecretKey({ deviceCode }: MeasurementDeviceModel): Uint8Array | null {
  const [, digits] = /^0x([0-9a-f]{32})$/i.exec(deviceCode ?? '') ?? [];
  return digits ? ByteUtils.hexStringToByteArray(digits) : null;
}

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

/** The band draws conclusions from who wears it, which nobody reads: it is the same for everybody. */
export const wearer = [0x4e, 0x61, 0xbc, 0x00];

export function getUserInfo(): Uint8Array {
  const born = [...lowAndHigh(2000), 1, 1];
  const sex = 0;
  const heightInCm = lowAndHigh(175);
  const weightInGramsBy5 = lowAndHigh(18_000);
  return new Uint8Array([0x4f, 0, 0, ...born, sex, ...heightInCm, ...weightInGramsBy5, ...wearer]);
}

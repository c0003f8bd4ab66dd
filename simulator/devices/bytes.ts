/** What devices put into their frames. */

export const lowAndHigh = (value: number) => [value & 0xff, (value >> 8) & 0xff];

export const highAndLow = (value: number) => lowAndHigh(value).reverse();

export const sumOf = (bytes: number[]) => bytes.reduce((sum, byte) => sum + byte, 0) & 0xff;

/** The standard services' short form: the low twelve bits count, the upper four say by which power of ten. */
export function shortFloat(value: number, decimals = 0) {
  if (Number.isNaN(value)) return [0xff, 0x07];
  const digits = Math.round(value * 10 ** decimals);
  return lowAndHigh((digits & 0xfff) | ((-decimals & 0xf) << 12));
}

/** A service or characteristic with an assigned number: `standard('1810')`. */
export const standard = (number: string) => `0000${number}-0000-1000-8000-00805f9b34fb`;

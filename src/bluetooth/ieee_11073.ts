/**
 * Numbers as the standard health services send them: a mantissa and a power of ten, little-endian.
 * Five patterns around the middle of the range stand for "not a number", "not at this resolution", the two
 * infinities and one that is reserved: there was no reading.
 */
const decimal = (mantissa: number, exponent: number) => Number(`${mantissa}e${exponent}`);

/** Two bytes: a mantissa of 12 bits and an exponent of 4. Null when it stands for no reading. */
export function readShortFloat(bytes: Uint8Array, offset: number): number | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const bits = view.getUint16(offset, true);
  if (bits >= 0x07fe && bits <= 0x0802) return null;
  const signed = view.getInt16(offset, true);
  return decimal((signed << 20) >> 20, signed >> 12);
}

/** Four bytes: a mantissa of 24 bits and an exponent of 8. Null when it stands for no reading. */
export function readFloat(bytes: Uint8Array, offset: number): number | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const bits = view.getUint32(offset, true);
  if (bits >= 0x007ffffe && bits <= 0x00800002) return null;
  const signed = view.getInt32(offset, true);
  return decimal((signed << 8) >> 8, signed >> 24);
}

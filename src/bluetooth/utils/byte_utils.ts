/** Reads unsigned numbers and parts of a frame, one after the other. */
export class ByteReader {
  /** Of the next byte. */
  position = 0;

  constructor(
    readonly bytes: Uint8Array,
    readonly littleEndian: boolean,
  ) {}

  /** Of up to eight bytes. Above 2^53 the last digits are lost. */
  getInt(count: number): number {
    const bytes = this.getBytes(count);
    if (this.littleEndian) bytes.reverse();
    return bytes.reduce((sum, byte) => sum * 256 + byte, 0);
  }

  getInt8() {
    return this.getInt(1);
  }

  getInt16() {
    return this.getInt(2);
  }

  getInt32() {
    return this.getInt(4);
  }

  getBytes(count: number): Uint8Array {
    const end = this.position + count;
    if (end > this.bytes.length) throw new RangeError(`The frame has no ${end} bytes`);
    const found = this.bytes.slice(this.position, end);
    this.position = end;
    return found;
  }

  getRemaining() {
    return this.getBytes(this.bytes.length - this.position);
  }
}

export const ByteUtils = {
  /** "00ff10", without any prefix. */
  hexStringToByteArray(hex: string): Uint8Array {
    if (hex.length % 2 !== 0) throw new RangeError('The last byte has only one digit');
    // The text may be a key: the error does not repeat it.
    if (/[^0-9a-f]/i.test(hex)) throw new SyntaxError('These are no hexadecimal digits');
    return new Uint8Array((hex.match(/../g) ?? []).map((byte) => Number.parseInt(byte, 16)));
  },
};

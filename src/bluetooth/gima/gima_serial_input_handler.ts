const head = 0xa5;

/** The CRC-8 of Dallas and Maxim. */
function crc8(bytes: readonly number[]) {
  let crc = 0;
  for (const byte of bytes) {
    crc ^= byte;
    for (let bit = 0; bit < 8; bit += 1) crc = crc & 1 ? (crc >> 1) ^ 0x8c : crc >> 1;
  }
  return crc;
}

/**
 * Finds the ECG recorder's frames in what arrives, however that is cut into notifications. A frame is a head, a
 * type, the length of the payload, the payload, and a checksum of all that.
 */
export class GimaSerialInputHandler {
  /** What has come of the next frame, from its head on. */
  private frame: number[] = [];

  constructor(
    /** Gets each whole frame without its checksum. */
    private readonly output: (frame: readonly number[]) => void,
    /** Something arrived damaged: a frame or more may be missing before the next one. */
    private readonly onDropped: () => void = () => {},
  ) {}

  static stuffRequest(type: number, payload: readonly number[]): Uint8Array {
    const frame = [head, type, payload.length, ...payload];
    return new Uint8Array([...frame, crc8(frame)]);
  }

  buildFrames(bytes: Iterable<number>) {
    for (const byte of bytes) this.add(byte);
  }

  private add(byte: number) {
    const { frame } = this;
    if (frame.length === 0 && byte !== head) {
      this.onDropped();
      return;
    }
    const [, , length = Number.POSITIVE_INFINITY] = frame;
    if (frame.length < 3 + length) {
      frame.push(byte);
      return;
    }
    this.frame = [];
    if (byte === crc8(frame)) this.output(frame);
    else this.onDropped();
  }
}

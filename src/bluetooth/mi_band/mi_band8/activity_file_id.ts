import { ByteReader } from '../../utils/byte_utils';

const length = 7;

/** What a file holds. The band has more kinds, which nobody reads. */
export type FileKind = 'minutes' | 'samples' | 'sleep';

/** Names one of the files in which the band notes what its wearer does. */
export class XiaomiActivityFileId {
  /** When the file begins. */
  readonly timestamp: Date;
  /** Of the content's format. */
  readonly version: number;
  readonly type: number;
  readonly subtype: number;
  readonly detailType: number;

  private constructor(private readonly bytes: Uint8Array) {
    const [, , , , , version, flags] = bytes;
    this.timestamp = new Date(new ByteReader(bytes, true).getInt32() * 1000);
    this.version = version;
    this.type = flags >> 7;
    this.subtype = (flags >> 2) & 0x1f;
    this.detailType = flags & 3;
  }

  static from(reader: ByteReader) {
    return new XiaomiActivityFileId(reader.getBytes(length));
  }

  /** Null for bytes that are no list of them. */
  static listFrom(bytes: Uint8Array): XiaomiActivityFileId[] | null {
    if (bytes.length % length !== 0) return null;
    const reader = new ByteReader(bytes, true);
    return Array.from({ length: bytes.length / length }, () => XiaomiActivityFileId.from(reader));
  }

  get kind(): FileKind | null {
    if (this.type !== 0) return null;
    if (this.subtype === 8) return 'sleep';
    if (this.detailType !== 0) return null;
    return this.subtype === 0 ? 'minutes' : this.subtype === 6 ? 'samples' : null;
  }

  toBytes() {
    return this.bytes;
  }

  toString() {
    const { timestamp, version, type, subtype, detailType } = this;
    return `${timestamp.toISOString()} version ${version}, type ${type}/${subtype}/${detailType}`;
  }
}

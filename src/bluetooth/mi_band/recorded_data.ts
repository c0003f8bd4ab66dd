import { ByteReader } from '../utils/byte_utils';
import { convertByteListToDate } from './mi_band_settings';

/** More than a band has room for. */
const mostBytes = 4 * 1024 * 1024;

/** What a band sends of its notes: how many samples will come and since when, and then the samples. */
export class RecordedData {
  /** Of the first sample. */
  start = new Date(0);
  /** Null until the band has announced them. */
  totalSamples: number | null = null;
  receivedSamples = 0;
  /** As it was last reported, in percent of the run. */
  progress = 0;
  /** Well or badly. */
  isOver = false;
  /** When the band has given its latest sign of life. */
  heardAt = Date.now();
  private readonly parts: Uint8Array[] = [];

  constructor(readonly bytesPerSample: number) {}

  /** Whether all that was announced has come, and nothing else. */
  get isWhole() {
    return this.isOver && this.receivedSamples === this.totalSamples;
  }

  get bytes() {
    const bytes = new Uint8Array(this.receivedSamples * this.bytesPerSample);
    let end = 0;
    for (const part of this.parts) {
      bytes.set(part, end);
      end += part.length;
    }
    return bytes;
  }

  announce(frame: Uint8Array) {
    const count = new ByteReader(frame.subarray(3), true).getInt32();
    if (count * this.bytesPerSample > mostBytes) throw new RangeError(`No band has noted ${count} samples`);
    this.totalSamples = count;
    this.start = convertByteListToDate(frame, 7);
  }

  /** The first byte counts the frames. */
  add(frame: Uint8Array) {
    if (this.totalSamples === null || this.receivedSamples > this.totalSamples) return;
    const count = Math.floor((frame.length - 1) / this.bytesPerSample);
    this.parts.push(frame.slice(1, 1 + count * this.bytesPerSample));
    this.receivedSamples += count;
  }
}

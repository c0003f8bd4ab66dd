import * as Utils from '@/utils/logging';
import { ByteReader } from './byte_utils';

const chunkMarker = 3;
const flags = { first: 0x01, last: 0x02, encrypted: 0x08 };

/** No band says more at once. */
const longestMessage = 0xffff;

/** A message of which chunks still come. */
interface Message {
  readonly handle: number;
  readonly type: number;
  readonly length: number;
  readonly payload: number[];
}

/** Puts together what a fitness band sends in chunks, one message at a time. */
export class ChunkedDecoder {
  private current: Message | null = null;

  constructor(private readonly handlePayload: (type: number, payload: Uint8Array) => Promise<void>) {}

  async decode(chunk: Uint8Array) {
    if (chunk[0] !== chunkMarker || chunk.length < 5) return;
    const reader = new ByteReader(chunk, true);
    const [, chunkFlags, , handle] = reader.getBytes(5);
    // Until a message has ended, chunks of others don't count.
    if (this.current && this.current.handle !== handle) return;
    if (chunkFlags & flags.first) {
      const [length, type] = [reader.getInt32(), reader.getInt16()];
      this.current = { handle, type, length, payload: [] };
    }
    if (!this.current) return;
    const { type, length, payload } = this.current;
    if (payload.length <= longestMessage) payload.push(...reader.getRemaining());
    if (!(chunkFlags & flags.last)) return;
    this.current = null;
    // What a band encrypts answers nothing that it is asked here.
    if (chunkFlags & flags.encrypted) return;
    if (payload.length !== length) {
      void Utils.log(`A message of ${payload.length} bytes was announced with ${length}`);
      return;
    }
    await this.handlePayload(type, new Uint8Array(payload)).catch((error) => {
      void Utils.log(`Failed to handle payload ${error}`);
    });
  }
}

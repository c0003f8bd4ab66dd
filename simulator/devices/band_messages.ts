/*
 * Plays the band in an exchange of chunked messages. Incoming chunks are gathered by handle until
 * the last one, then decrypted if need be and checked for length; outgoing payloads are cut into
 * numbered chunks. Encrypted messages need beginSession first, and each one accepted moves the
 * expected number on, so they must come in the order of their numbers.
 */
import { ecb } from '@noble/ciphers/aes.js';
import { lowAndHigh } from './bytes';
import { fourBytes } from './noting_band';

export interface BandMessage {
  type: number;
  payload: number[];
  isEncrypted: boolean;
}

interface UnfinishedMessage extends BandMessage {
  length: number;
  chunks: number;
}

/**
 * Lowest byte first: [1, 2] gives 2 * 256 + 1 = 513. Multiplying instead of shifting keeps
 * four-byte values from turning negative.
 */
const numberIn = (bytes: readonly number[]) => bytes.reduceRight((sum, byte) => sum * 256 + byte, 0);

/**
 * The usual CRC-32, bit by bit. The last shift makes it unsigned, as numberIn's results are.
 */
function checksum(bytes: readonly number[]) {
  let sum = -1;
  for (const byte of bytes) {
    sum ^= byte;
    for (let bit = 0; bit < 8; bit += 1) sum = (sum >>> 1) ^ (sum & 1 ? 0xedb88320 : 0);
  }
  return ~sum >>> 0;
}

/**
 * The default linkSize less the 3 bytes that receive also subtracts.
 */
const notificationLength = 20;

/** A band's end of the messages that newer models and a phone exchange in chunks. What is not in order is dropped. */
export class BandMessages {
  /** What the link carries at once, in bytes. */
  linkSize = 23;
  private session: { key: readonly number[]; nextNumber: number } | null = null;
  private sent = 0;
  /** By the message's handle: several can be on their way at once. */
  private readonly unfinished = new Map<number, UnfinishedMessage>();

  beginSession(key: readonly number[], firstNumber: readonly number[]) {
    this.session = { key, nextNumber: numberIn(firstNumber) };
  }

  /** The message that this chunk completes. */
  receive(chunk: readonly number[]): BandMessage | null {
    const [marker, flags, zero, handle, position] = chunk;
    if (marker !== 3 || zero !== 0 || chunk.length > this.linkSize - 3) return null;
    const isEncrypted = (flags & 8) !== 0;
    // A first chunk carries length and type before its data, and replaces anything unfinished
    // under the same handle.
    if (flags & 1) {
      const [length, type] = [numberIn(chunk.slice(5, 9)), numberIn(chunk.slice(9, 11))];
      this.unfinished.set(handle, { type, length, isEncrypted, chunks: 0, payload: [] });
    }
    const message = this.unfinished.get(handle);
    // Chunks must come without a gap: position has to equal the number already taken. A stray
    // chunk is dropped, but what was gathered stays.
    if (!message || position !== message.chunks || isEncrypted !== message.isEncrypted) return null;
    message.chunks += 1;
    message.payload.push(...chunk.slice(flags & 1 ? 11 : 5));
    // Both bits, 2 and 4, must be set for the message to count as complete.
    if ((flags & 6) !== 6) return null;
    this.unfinished.delete(handle);
    const payload = isEncrypted ? this.decrypt(message, handle) : message.payload;
    return payload?.length === message.length ? { ...message, payload } : null;
  }

  chunksOf(type: number, payload: readonly number[]): number[][] {
    this.sent = (this.sent + 1) & 0xff;
    const chunks: number[][] = [];
    // An empty payload gives no chunks at all, though it uses up a handle.
    for (let start = 0; start < payload.length; ) {
      const announcement = start === 0 ? [...fourBytes(payload.length), ...lowAndHigh(type)] : [];
      // The first chunk has 5 bytes of header and 6 of announcement, which leaves 9 for data;
      // later ones hold 15. A payload of 30 bytes is cut into 9, 15 and 6, with the flags 1, 0 and
      // 2.
      const end = start + notificationLength - 5 - announcement.length;
      const flags = (start === 0 ? 1 : 0) | (end >= payload.length ? 2 : 0);
      chunks.push([3, flags, 0, this.sent, chunks.length, ...announcement, ...payload.slice(start, end)]);
      start = end;
    }
    return chunks;
  }

  /** Null unless the phone knows the key and has counted as the band has. */
  private decrypt({ payload, length }: UnfinishedMessage, handle: number) {
    const { session } = this;
    // The text is followed by 4 bytes of number and 4 of checksum, then filled to blocks of 16: a
    // length of 10 needs 18 bytes and so arrives as 32.
    if (!session || payload.length !== Math.ceil((length + 8) / 16) * 16) return null;
    // Each message has its own key, the session's with every byte XORed with the handle.
    const key = new Uint8Array(session.key.map((byte) => byte ^ handle));
    const body = [...ecb(key, { disablePadding: true }).decrypt(new Uint8Array(payload))];
    const [number, sum] = [length, length + 4].map((start) => numberIn(body.slice(start, start + 4)));
    const isIntact =
      sum === checksum(body.slice(0, length + 4)) && body.slice(length + 8).every((byte) => !byte);
    // A refused message leaves the expected number as it was, so the right one can still follow.
    if (!isIntact || number !== session.nextNumber) return null;
    // Wraps to 0 after the largest four-byte number.
    session.nextNumber = (number + 1) % 2 ** 32;
    return body.slice(0, length);
  }
}

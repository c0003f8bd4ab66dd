/*
 * Computes an image pixel by pixel and encodes it as a PNG with nothing but zlib. paintedPng fills
 * the raw rows, compresses them and has chunk() frame each section; the signature and IHDR must
 * come first and IEND last.
 */
import { crc32, deflateSync } from 'node:zlib';

function chunk(type: string, data: Uint8Array): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const [length, checksum] = [Buffer.alloc(4), Buffer.alloc(4)];
  length.writeUInt32BE(data.length);
  // The checksum covers the type and the data, but not the length.
  checksum.writeUInt32BE(crc32(body));
  return Buffer.concat([length, body, checksum]);
}

/** A photo, as far as a stand-in has one: a bright disc with veins on a dark ground. */
export function paintedPng(width: number, height: number): Uint8Array {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  // Eight bits per channel and plain RGB; the last three header bytes stay 0, which means the
  // standard compression and filtering and no interlacing.
  header.set([8, 2], 8);
  // Each row starts with a filter byte, left at 0 for "no filter", followed by three bytes per
  // pixel. A width of 2 thus takes 7 bytes a row, and the offset below has to skip that first
  // byte.
  const rows = Buffer.alloc(height * (1 + width * 3));
  for (let y = 0; y < height; y += 1) {
    for (let x = 0; x < width; x += 1) {
      const [dx, dy] = [(x - width / 2) / height, (y - height / 2) / height];
      const distance = Math.hypot(dx, dy);
      const light = Math.max(0, 1 - (distance / 0.47) ** 6);
      const isVein = Math.abs(Math.sin(Math.atan2(dy, dx) * 4 + distance * 9)) < 0.06 / (distance + 0.1);
      const red = light * (isVein ? 150 : 225);
      rows.set([red, red * (isVein ? 0.15 : 0.45), red * 0.15], y * (1 + width * 3) + 1 + x * 3);
    }
  }
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
  const image = chunk('IDAT', deflateSync(rows));
  return Buffer.concat([signature, chunk('IHDR', header), image, chunk('IEND', Buffer.alloc(0))]);
}

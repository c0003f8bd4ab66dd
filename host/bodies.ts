import type { ServerResponse } from 'node:http';
import type { Readable } from 'node:stream';

/** A body as far as it has been read. */
export interface Held {
  bytes: Buffer;
  isWhole: boolean;
  rest: AsyncIterator<Buffer>;
}

/** Reads a body to its end, or until it turns out to be longer than this. */
export async function hold(body: Readable, mostBytes: number): Promise<Held> {
  const rest: AsyncIterator<Buffer> = body[Symbol.asyncIterator]();
  const parts: Buffer[] = [];
  let size = 0;
  let isWhole = false;
  while (!isWhole && size <= mostBytes) {
    const next = await rest.next();
    if (next.done) isWhole = true;
    else {
      parts.push(next.value);
      size += next.value.length;
    }
  }
  return { bytes: Buffer.concat(parts), isWhole, rest };
}

/** As fast as the page reads. A break halfway breaks the page's answer too: half of it must not pass for all. */
export function passOn(
  body: Readable,
  { bytes, rest }: Held,
  page: ServerResponse,
): ReadableStream<Uint8Array> {
  return new ReadableStream({
    start: (controller) => controller.enqueue(bytes),
    async pull(controller) {
      try {
        const next = await rest.next();
        if (next.done) controller.close();
        else controller.enqueue(next.value);
      } catch {
        page.destroy();
      }
    },
    cancel: () => void body.destroy(),
  });
}

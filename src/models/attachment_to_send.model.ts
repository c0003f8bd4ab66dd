import { record, text } from './record';

/** `String.fromCharCode` takes only so many at once. */
const chunkSize = 0x8000;

function toBase64(bytes: Uint8Array) {
  let binary = '';
  for (let start = 0; start < bytes.length; start += chunkSize) {
    binary += String.fromCharCode(...bytes.subarray(start, start + chunkSize));
  }
  return btoa(binary);
}

/** A file on its way to the server. */
export class AttachmentToSend extends record({
  /** With its extension. */
  fileName: text,
  fileBase64: text,
}) {
  /** Throws when the file can't be read any more. */
  static async fromFile(file: File) {
    const bytes = new Uint8Array(await file.arrayBuffer());
    return new AttachmentToSend({ fileName: file.name, fileBase64: toBase64(bytes) });
  }
}

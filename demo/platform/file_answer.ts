/*
 * Turns a stored file into a response whose content type follows from the file name's extension.
 */
import type { StoredFile } from '../data/files';

const types: Record<string, string> = {
  pdf: 'application/pdf',
  csv: 'text/csv;charset=utf-8',
  m4a: 'audio/mp4',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
};

export function fileAnswer({ name, bytes }: StoredFile) {
  // The last extension counts, in either case: "scan.v2.PDF" gives "pdf". An unknown one is sent
  // as `application/octet-stream`.
  const type = types[name.split('.').at(-1)!.toLowerCase()] ?? 'application/octet-stream';
  return new Response(bytes, { headers: { 'content-type': type } });
}

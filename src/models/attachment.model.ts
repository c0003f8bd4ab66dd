import { integer, optional, record, text } from './record';

/** A file that belongs to a note or to a chat message. */
export class Attachment extends record({
  idAttachment: optional(integer),
  name: optional(text),
  /** Relative to the server's base address, without a leading slash. */
  url: optional(text),
  /** In bytes. */
  size: optional(integer),
}) {}

import { record, text } from './record';

/** A file on its way to the server. */
export class AttachmentToSend extends record({
  /** With its extension. */
  fileName: text,
  fileBase64: text,
}) {}

import { optional, record, text } from './record';

/** What the server has made of a file that was sent to a chat. It writes the ids as texts. */
export class SentAttachment extends record({
  url: optional(text),
  id: optional(text),
  idChatMessage: optional(text),
}) {}

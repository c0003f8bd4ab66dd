import { StringExtension } from '@/core/extensions/string_extension';
import { flag, integer, optional, record, text, withDefault } from '@/models/record';

export enum ChatMessageType {
  message = 'message',
  audio = 'audio',
  /** A document or a photograph. */
  file = 'file',
}

/** What a text has for an id until the chat is loaded again: the server doesn't tell the one it gave. */
export const unknownMessageId = -1;

/** One message of a chat, as the server lists it. */
export class ChatMessageModel extends record({
  idChatMessage: integer,
  /** ISO 8601. */
  dateSend: text,
  username: text,
  message: optional(text),
  /** The signed-in person has seen it. */
  viewed: withDefault(flag, false),
  sent: withDefault(flag, false),
  /** The one who got it has read it. */
  read: withDefault(flag, false),
  imgUrl: optional(text),
  idEntity: optional(integer),
  name: optional(text),
  attachmentUrl: optional(text),
  idAttachment: optional(integer),
  /** With its extension. */
  attachmentName: optional(text),
}) {
  get time() {
    return StringExtension.toLocalDate(this.dateSend);
  }

  get type() {
    if (this.idAttachment === null) return ChatMessageType.message;
    return this.attachmentName?.split('.').at(-1) === 'm4a' ? ChatMessageType.audio : ChatMessageType.file;
  }

  get isAudioMessage() {
    return this.type === ChatMessageType.audio;
  }

  /** Relative to the server's base address; empty without a file. */
  get fullAttachmentUrl() {
    return this.idAttachment === null ? '' : `rest/WsDataManager/Attachment/${this.idAttachment}`;
  }

  /** What a search looks at. */
  get searchedText() {
    return this.idAttachment === null ? this.message : this.attachmentName;
  }
}

import type { MessageContainer } from '@/models/message_container.model';
import { integer, listOf, nested, optional, record, text } from '@/models/record';
import { logStamp } from '@/utils/logging';
import { ChatMessageModel } from './chat_message.model';

const messages = listOf(nested(() => ChatMessageModel));

const numberText = {
  read: (json: unknown) => integer.read(Number(text.read(json))),
  write: String,
};

class TextContent extends record({ type: text, content: text }) {}
class SharedFile extends record({
  idChatMessage: numberText,
  fileUrl: optional(text),
  idAttachment: numberText,
  filename: text,
}) {}

/** What a frame brings to a chat: a part of its history, or something that somebody has just sent. */
export interface ChatDelivery {
  history?: readonly ChatMessageModel[];
  message?: ChatMessageModel;
}

export function readChatFrame(frame: MessageContainer): ChatDelivery {
  if (frame.action === 'get_messages') {
    const { chatMessages } = frame.actionParameters ?? {};
    return chatMessages ? { history: messages.read(chatMessages) } : {};
  }
  if (frame.message === null) return {};
  const { username, name, imgurl: imgUrl } = frame.issuer ?? {};
  const sender = { dateSend: logStamp(new Date()), username: text.read(username), name, imgUrl };
  if (frame.key === 'fileshare') {
    const { content } = frame.message as { content: unknown };
    const { idChatMessage, fileUrl, idAttachment, filename } = SharedFile.fromJson(content);
    const file = { idAttachment, attachmentUrl: fileUrl, attachmentName: filename };
    return { message: new ChatMessageModel({ ...sender, ...file, idChatMessage, message: '' }) };
  }
  const { type, content } = TextContent.fromJson(frame.message);
  if (type !== 'chatconference') return {};
  const idChatMessage = integer.read(frame.idChatMessage);
  return { message: new ChatMessageModel({ ...sender, idChatMessage, message: content }) };
}

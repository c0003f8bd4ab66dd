import type { Account } from '../data/account';
import type { Chat, ChatMessage, Chats } from '../data/chats';
import type { Frames } from './frames';
import { Refusal } from './refusal';

const two = (value: number) => String(value).padStart(2, '0');

/** Local time, as the platform writes it. */
export const timeOf = (at: Date) =>
  `${[at.getFullYear(), two(at.getMonth() + 1), two(at.getDate())].join('-')}T${[at.getHours(), at.getMinutes(), at.getSeconds()].map(two).join(':')}.000`;

export const sharedPicture = ({ idEntity }: Account) => `rest/ImageManager/Entity/${idEntity}`;
export const addressOf = (idAttachment: number) => `rest/WsDataManager/Attachment/${idAttachment}`;

const messageFor = (reader: Account, { sender, file, ...message }: ChatMessage) => ({
  idChatMessage: message.idChatMessage,
  dateSend: timeOf(message.at),
  username: sender.username,
  message: message.text,
  viewed: sender === reader || message.isRead,
  sent: true,
  read: message.isRead,
  imgUrl: sharedPicture(sender),
  idEntity: sender.idEntity,
  name: sender.person.name,
  attachmentUrl: file && addressOf(file.id),
  idAttachment: file?.id ?? null,
  attachmentName: file?.name ?? null,
});

/** The newest messages before the given one; none when there is nothing older. */
export function history(
  chats: Chats,
  reader: Account,
  { idChat, actionParameters, key, action }: Frames['chatconference/get_messages'],
) {
  const { numResults, idChatMessage = Number.POSITIVE_INFINITY } = actionParameters;
  const older = chats.messages.filter((each) => each.idChat === idChat && each.idChatMessage < idChatMessage);
  const chatMessages = older.slice(-numResults).map((message) => messageFor(reader, message));
  return { key, action, conferenceID: '', idChat, actionParameters: { chatMessages } };
}

export function addText(
  chats: Chats,
  sender: Account,
  { idChat }: Chat,
  frame: Frames['chatconference/send_message'],
) {
  const { content: text } = frame.message;
  const { idChatMessage } = chats.add({ idChat, sender, at: new Date(), text, file: null });
  return { ...frame, idChatMessage };
}

export function markRead(chats: Chats, reader: Account, frame: Frames['chatconference/set_readed']) {
  const { idChatMessage } = frame.actionParameters;
  const message = chats.unreadBy(reader, frame.idChat).find((each) => each.idChatMessage === idChatMessage);
  if (message) message.isRead = true;
}

/** A file has to be at the platform before it is announced. */
export function checkFile(chats: Chats, sender: Account, { idChat, message }: Frames['fileshare']) {
  const { idAttachment, idChatMessage, filename } = message.content;
  const isHeld = chats.messages.some(
    (each) =>
      each.idChat === idChat &&
      each.sender === sender &&
      each.idChatMessage === Number(idChatMessage) &&
      each.file?.id === Number(idAttachment) &&
      each.file.name === filename,
  );
  if (!isHeld) throw new Refusal(400, 'no such file was sent to this chat');
}

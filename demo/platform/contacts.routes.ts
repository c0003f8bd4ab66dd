/*
 * Lists a person's chats as contacts and moves files in and out of those chats. Each contact is
 * the other member of a chat, with a presence worked out from the signalling state and the
 * registered push tokens. An upload is stored and then attached to a new chat message; a download
 * goes the other way, from the file's id to its message and from there to the chat, which decides
 * who may have it.
 */
import type { Account } from '../data/account';
import { otherOf } from '../data/chats';
import { addressOf, sharedPicture } from './chat_frames';
import { fileAnswer } from './file_answer';
import { Refusal } from './refusal';
import { type Instance, signedIn } from './route';
import { digits, like, oneOf } from './shapes';

const presence = { onLine: 7, offLine: 8, busy: 9, away: 11 };

/** Whoever has a phone that can ring elsewhere counts as away. */
function presenceOf({ username, person }: Account, { signaling, data }: Instance) {
  const account = data.account(username)!;
  // The order of these checks decides the answer: someone in a conference is also connected as a
  // rule, and must show as busy (9), not as on line (7).
  if (signaling.conferences.isBusy(account)) return presence.busy;
  if (signaling.isReachable(username)) return presence.onLine;
  // The map leads from push token to username, so a person is looked for among the values, and
  // several tokens may belong to one person.
  const hasPhone = [...data.pushTokens.values()].includes(username);
  return hasPhone || person.traits.lastOnline ? presence.away : presence.offLine;
}

/**
 * At least one character is required, so an empty file does not fit.
 */
const base64 = like(/^[A-Za-z0-9+/]+={0,2}$/, 'a file in Base64');

export const contactsRoutes = [
  signedIn('GET', '/rest/WsDataManager/Contacts', { offline: oneOf('true') }, (call) => {
    const { account, data } = call;
    return data.chats.of(account).map((chat) => {
      // The account whose list this is has to be passed along, because a chat has no fixed
      // "contact": each member sees the other one.
      const contact = otherOf(chat, account);
      return {
        imgUrl: sharedPicture(contact),
        name: contact.person.name,
        username: contact.username,
        state: presenceOf(contact, call),
        idEntity: contact.idEntity,
        lastContact: null,
        isPatient: !('FCT' in contact.person.institutions) && 'USR' in contact.person.institutions,
        idChat: chat.idChat,
        unreadMessages: data.chats.unreadBy(account, chat.idChat).length,
        lastOnlineString: contact.person.traits.lastOnline ?? null,
        lastMessage: null,
      };
    });
  }),
  signedIn(
    'POST',
    '/rest/WsDataManager/Attachment',
    { idChat: digits, fileName: like(/^[^/\\]+\.\w+$/, 'a file name with an extension'), fileBase64: base64 },
    ({ account, data, fields: { idChat, fileName, fileBase64 } }) => {
      // This comes before the file is stored, so a refused upload leaves neither a file nor a
      // message behind.
      if (!data.chats.find(idChat, account)) throw new Refusal(403, `${account.username} has no such chat`);
      const file = data.files.add(fileName, Buffer.from(fileBase64, 'base64'));
      // The message has no text but carries the file. Without it the download below could not find
      // the file, since it searches the messages.
      const { idChatMessage } = data.chats.add({ idChat, sender: account, at: new Date(), text: '', file });
      return { url: addressOf(file.id), id: String(file.id), idChatMessage: String(idChatMessage) };
    },
  ),
  signedIn(
    'GET',
    '/rest/WsDataManager/Attachment/:id',
    {},
    ({ account, data, id }) => {
      const message = data.chats.messages.find(({ file }) => file?.id === id);
      // A missing file and a file from a chat of other people get the same 404, so the answer does
      // not tell them apart.
      if (!message?.file || !data.chats.find(message.idChat, account)) {
        throw new Refusal(404, 'there is no such file for this person');
      }
      return fileAnswer(message.file);
    },
    { canLackTimeZone: true },
  ),
];

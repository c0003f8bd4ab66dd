/*
 * Works out which pairs of accounts may chat, keeps their messages in memory and fills one chat
 * with a sample conversation. The pairs are fixed when Chats is constructed, while messages are
 * appended later through add. Accounts are compared by identity, so callers must pass the same
 * objects that the constructor received. Seeding therefore comes after construction, with accounts
 * that include anna and marco.
 */
import { addMinutes, subDays } from 'date-fns';
import type { Account } from './account';
import { type Files, plainPdf, type StoredFile } from './files';

export interface Chat {
  idChat: number;
  members: readonly [Account, Account];
}

export interface ChatMessage {
  idChatMessage: number;
  idChat: number;
  sender: Account;
  at: Date;
  text: string;
  file: StoredFile | null;
  /** The other one has seen it. */
  isRead: boolean;
}

const carers = ['FCT', 'ICT', 'SUP', 'VOL'];

/** Carers speak with their patients and among themselves, patients not with each other. */
function mayChat(a: Account, b: Account) {
  // Joins the institutions of all profiles, so two people share one even if they belong to it
  // under different profiles.
  const institutionsOf = (account: Account) =>
    Object.values(account.person.institutions).flatMap((all) => all.map((each) => each.idInstitution));
  // The profiles are the keys of person.institutions; a key with an empty list still counts.
  const isOneOf = (profiles: readonly string[], { person }: Account) =>
    profiles.some((profile) => profile in person.institutions);
  const shared = institutionsOf(a).filter((id) => institutionsOf(b).includes(id));
  const isCarerAmong = isOneOf(carers, a) || isOneOf(carers, b);
  // Two people who are only USR fail the second condition. The third also turns away a carer's
  // partner who has none of the listed profiles.
  return shared.length > 0 && isCarerAmong && [a, b].every((each) => isOneOf([...carers, 'USR'], each));
}

/** Who may talk to whom, and what they have written. */
export class Chats {
  readonly all: readonly Chat[];
  readonly messages: ChatMessage[] = [];

  constructor(accounts: readonly Account[]) {
    const active = accounts.filter(({ person }) => !person.traits.inactive);
    // Pairs each account only with those after it, so that no pair comes twice and nobody meets
    // themselves: a, b, c give ab, ac and bc.
    const pairs = active.flatMap((a, index) => active.slice(index + 1).map((b) => [a, b] as const));
    // Numbering comes after the filter, so the ids run from 12 without gaps and depend on the
    // order of the accounts.
    this.all = pairs
      .filter(([a, b]) => mayChat(a, b))
      .map((members, index) => ({ idChat: 12 + index, members }));
  }

  of(account: Account) {
    return this.all.filter(({ members }) => members.includes(account));
  }

  /** The chat with this number, if the person takes part in it. */
  find(idChat: number, account: Account) {
    return this.of(account).find((chat) => chat.idChat === idChat);
  }

  /**
   * What the account has sent itself never counts as unread for it.
   */
  unreadBy(account: Account, idChat: number) {
    return this.messages.filter((each) => each.idChat === idChat && each.sender !== account && !each.isRead);
  }

  add(message: Omit<ChatMessage, 'idChatMessage' | 'isRead'> & { isRead?: boolean }): ChatMessage {
    // The default for isRead stands before the spread, so a caller can override it; the id stands
    // after it and wins. It comes from the length, so it stays unique only while no message is
    // removed.
    const added = { isRead: false, ...message, idChatMessage: 81001 + this.messages.length };
    this.messages.push(added);
    return added;
  }
}

/**
 * Gives the first member for an account that is not in the chat at all, so check membership
 * before.
 */
export const otherOf = ({ members: [a, b] }: Chat, account: Account) => (account === a ? b : a);

/** What Anna and Marco have written: days ago, the time, who, and the text or the name of a file. */
const conversation: readonly [day: number, time: string, sender: 'anna' | 'marco', text: string][] = [
  [16, '09:12', 'marco', 'Good morning Anna. How are you getting on with the new blood pressure monitor?'],
  [16, '09:40', 'anna', 'Good morning doctor. Very well, thank you!'],
  [16, '09:41', 'anna', 'My granddaughter helped me the first time, now I do it alone.'],
  [16, '09:52', 'marco', 'That is good to hear. Please sit for five minutes before you measure.'],
  [16, '10:03', 'anna', 'I will.'],
  [9, '18:20', 'anna', 'I felt a little dizzy after lunch today.'],
  [9, '18:31', 'marco', 'Thank you for telling me. Did you measure your blood pressure then?'],
  [9, '18:33', 'anna', 'Yes, 108 over 66.'],
  [9, '18:40', 'marco', 'That is a bit low, but no reason to worry. Drink a glass of water and rest.'],
  [9, '18:41', 'marco', 'If it happens again, call me at once.'],
  [8, '08:15', 'anna', 'It is all gone this morning.'],
  [8, '08:50', 'marco', 'Very good.'],
  [4, '11:05', 'marco', 'Your laboratory results have come.'],
  [4, '11:06', 'marco', 'laboratory.pdf'],
  [4, '11:08', 'marco', 'Everything is fine, your sugar is better than in spring.'],
  [4, '11:30', 'anna', 'What a relief. Then I may have a piece of cake on Sunday?'],
  [4, '11:32', 'marco', 'One piece :)'],
  [2, '16:00', 'anna', 'The pharmacy gave me another box for my pills. Are they the same?'],
  [2, '16:25', 'marco', 'Yes, only another maker. Take them as before.'],
  [2, '16:26', 'anna', 'Thank you, doctor.'],
  [1, '10:10', 'marco', 'Your readings of this week look good. Keep it up!'],
  [1, '10:45', 'anna', 'I walk to the river every morning now.'],
  [1, '10:47', 'marco', 'Wonderful. Shall we speak on the phone tomorrow?'],
  [0, '00:04', 'marco', 'I will call you in the course of the day.'],
];

/**
 * Only letters, digits and underscores may precede the extension, so 'laboratory.pdf' is a file
 * and a sentence with spaces is not.
 */
const isFile = (text: string) => /^\w+\.pdf$/.test(text);

export function seedConversation(chats: Chats, accounts: readonly Account[], files: Files, today: Date) {
  const byName = (username: string) => accounts.find((each) => each.username === username)!;
  // Takes the first chat that anna is in, so the order of the accounts decides which one it is.
  // Without such a chat this throws.
  const { idChat } = chats.all.find(({ members }) => members.includes(byName('anna')))!;
  for (const [day, time, sender, text] of conversation) {
    const [hours, minutes] = time.split(':').map(Number);
    // Local midnight of that day plus the time in minutes: '16:25' adds 16 * 60 + 25 = 985.
    const at = addMinutes(new Date(subDays(today, day).setHours(0, 0, 0, 0)), hours * 60 + minutes);
    const file = isFile(text)
      ? files.add(text, plainPdf(['Rosewood Health Centre', '', 'Glucose: 104 mg/dL', 'HbA1c: 6.1 %']))
      : null;
    // Leaves just the messages of today unread, here the last one of the conversation.
    const isRead = day > 0;
    chats.add({ idChat, sender: byName(sender), at, text: file ? '' : text, file, isRead });
  }
}

import { differenceInSeconds, isSameDay, startOfDay } from 'date-fns';
import type { ChatMessageModel } from '../data/chat_message.model';

/** Messages of one sender that are shown as one block. */
export interface GroupMessageModel {
  readonly messages: readonly ChatMessageModel[];
}

export interface DayOfMessages {
  /** Local midnight. */
  readonly day: Date;
  readonly groups: readonly GroupMessageModel[];
}

/** A block lasts at most an hour from its first message on. */
const longestGroupSeconds = 3600;

const needCreationOfGroup = (group: GroupMessageModel | undefined, message: ChatMessageModel) => {
  const first = group?.messages[0];
  return (
    first?.username !== message.username ||
    differenceInSeconds(message.time, first.time) > longestGroupSeconds
  );
};

/** The messages by day and sender. They come in the order of their times. */
export function groupMessages(messages: readonly ChatMessageModel[]): readonly DayOfMessages[] {
  const days: { day: Date; groups: { messages: ChatMessageModel[] }[] }[] = [];
  for (const message of messages) {
    const lastDay = days.at(-1);
    if (!lastDay || !isSameDay(lastDay.day, message.time)) {
      days.push({ day: startOfDay(message.time), groups: [{ messages: [message] }] });
      continue;
    }
    const lastGroup = lastDay.groups.at(-1);
    if (needCreationOfGroup(lastGroup, message)) lastDay.groups.push({ messages: [message] });
    else lastGroup!.messages.push(message);
  }
  return days;
}

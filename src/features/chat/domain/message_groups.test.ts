import { expect, test } from 'vitest';
import { ChatMessageModel } from '../data/chat_message.model';
import { groupMessages } from './message_groups';

const message = (dateSend: string, username = 'ana') =>
  new ChatMessageModel({ idChatMessage: 1, dateSend, username });

test.each([
  ['10:59:59', 'ana', 1],
  ['11:00:00', 'ana', 1],
  ['11:00:01', 'ana', 2],
  ['10:05:00', 'rui', 2],
])('after 10:00 of ana, %s of %s makes %s groups', (time, username, groups) => {
  const [day] = groupMessages([message('2024-03-01T10:00:00'), message(`2024-03-01T${time}`, username)]);
  expect(day!.groups).toHaveLength(groups);
});

test('a time that names its zone counts there', () => {
  expect(message('2024-03-01T10:00:00.000+05:00').time).toEqual(new Date('2024-03-01T05:00:00Z'));
});

test('the hour counts from the first message of a group, and midnight ends it', () => {
  const times = ['22:50', '23:20', '23:51', '23:59'].map((time) => message(`2024-03-01T${time}:00.000`));
  const days = groupMessages([...times, message('2024-03-02T00:01:00.000')]);
  expect(days.map(({ groups }) => groups.map(({ messages }) => messages.length))).toEqual([[2, 2], [1]]);
});

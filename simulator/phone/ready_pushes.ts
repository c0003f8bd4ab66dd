import type { PushMessage } from '@/platform/push/push_messaging';

/** The server's own way to write a time: local, its date with slashes. */
function serverTime(date: Date) {
  const two = (value: number) => String(value).padStart(2, '0');
  const day = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())].join('/');
  return `${day} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(two).join(':')}`;
}

/** Calls come without a notification: the application shows its own. */
const call = (action: string): PushMessage => ({
  data: {
    message: JSON.stringify({
      conferenceID: 'demo-conference',
      action,
      key: 'videoconference',
      idChat: 12,
      issuer: { name: 'Marco Bellini', username: 'marco', imgurl: '' },
      receiver: { username: 'anna' },
      date: serverTime(new Date()),
    }),
  },
});

const text = (message: string): PushMessage => ({
  data: { message: JSON.stringify({ message }) },
  notification: { title: 'Kelvora', body: message },
});

/** Push messages as the server platform sends them. */
export const readyPushes = {
  'Incoming call': () => call('starting'),
  'Appointment call': () => call('starting_appointment'),
  'Cancelled call': () => call('starting_canceled'),
  'Missed call': () => call('not_answered'),
  'Plain text': () => text('Your care team has sent you a new task.'),
  'New survey': () => text('Por favor responda ao questionário de hoje.'),
};

export type ReadyPush = keyof typeof readyPushes;

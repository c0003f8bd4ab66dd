import { type CommandToSend, group } from './messages/command';

const setClock = 3;
const quarterMinutes = 15;

/** Tells the band the phone's local time. It takes the whole offset from UTC for that of summer time. */
export function clockCommand(now: Date): CommandToSend {
  const minutesFromUtc = -now.getTimezoneOffset();
  const dstOffset = Math.abs(minutesFromUtc) < 60 ? 0 : Math.trunc(minutesFromUtc / quarterMinutes);
  const clock = {
    date: { year: now.getFullYear(), month: now.getMonth() + 1, day: now.getDate() },
    time: {
      hour: now.getHours(),
      minute: now.getMinutes(),
      second: now.getSeconds(),
      millisecond: now.getMilliseconds(),
    },
    timezone: { zoneOffset: 0, dstOffset, name: zoneName(now) },
    isNot24hour: false,
  };
  return { type: group.system, subtype: setClock, system: { clock } };
}

/** "CET" */
const zoneName = (date: Date) =>
  new Intl.DateTimeFormat('en-GB', { timeZoneName: 'short' })
    .formatToParts(date)
    .find(({ type }) => type === 'timeZoneName')?.value ?? '';

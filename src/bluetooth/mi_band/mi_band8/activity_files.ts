import { addMinutes, startOfMinute } from 'date-fns';
import { mean } from '@/utils/mean';
import type { DatedReading } from '../../generic_device.model';
import { minutesIn, type NotedMinute } from './activity_details';
import type { XiaomiActivityFileId } from './activity_file_id';
import { isPlausible, measuredIn } from './manual_samples';
import { nightIn } from './sleep_details';

export interface ActivityFile {
  id: XiaomiActivityFileId;
  content: Uint8Array;
}

/** What was noted earlier has been told, what is noted later will be. */
export interface Period {
  since: Date;
  /** When the last night ended that has been told. */
  sleepSince: Date;
  until: Date;
}

/** So many are told as one reading. */
const minutesTogether = 16;

/** Whoever has just woken up may fall asleep again. */
const wakingMinutes = 2;

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);

/** How minutes become one reading of each kind. */
const summaries = [
  { code: 'BSC', counts: (steps: number) => steps > 0, together: sum },
  { code: 'BHR', counts: isPlausible.BHR, together: mean },
  { code: 'BSO', counts: isPlausible.BSO, together: mean },
] as const;

/** What the files say of the period, and when the last night ended that is told by now. */
export function readingsIn(
  files: readonly ActivityFile[],
  { since, sleepSince, until }: Period,
  log: (message: string) => void,
): { readings: readonly DatedReading[]; lastSleep: Date } {
  const isNew = (time: Date) => time >= since && time < until;
  const samples = notesIn(files, 'samples', ({ content }) => measuredIn(content), log).flat();
  const minutes = notesIn(files, 'minutes', ({ id, content }) => minutesIn(id, content), log);
  const nights = notesIn(files, 'sleep', ({ id, content }) => [nightIn(id, content)], log)
    .flat()
    .filter(({ wakeUp }) => wakeUp > sleepSince && addMinutes(wakeUp, wakingMinutes) <= until);

  // One reading replaces another of the same minute: a mean makes way for what the wearer had measured.
  const isMeasured = ({ reading, date }: DatedReading) =>
    samples.some(({ code, time }) => code in reading && startOfMinute(time).getTime() === date.getTime());
  const readings: DatedReading[] = [
    ...samples
      .filter(({ time }) => isNew(time))
      .map(({ code, value, time }) => ({ date: startOfMinute(time), reading: { [code]: String(value) } })),
    ...minutes.flatMap((file) => summedUp(file, isNew)).filter((reading) => !isMeasured(reading)),
    ...nights.map(({ wakeUp, periods }) => ({ date: wakeUp, reading: periods })),
  ];
  return {
    readings: readings.sort((one, other) => one.date.getTime() - other.date.getTime()),
    lastSleep: new Date(Math.max(Number(sleepSince), ...nights.map(({ wakeUp }) => Number(wakeUp)))),
  };
}

/** The notes of each file of a kind, up to where it breaks off. */
function notesIn<Note>(
  files: readonly ActivityFile[],
  kind: XiaomiActivityFileId['kind'],
  read: (file: ActivityFile) => Iterable<Note>,
  log: (message: string) => void,
): Note[][] {
  return files
    .filter(({ id }) => id.kind === kind)
    .map((file) => {
      const notes: Note[] = [];
      try {
        for (const note of read(file)) notes.push(note);
      } catch (error) {
        log(`${file.id} can't be read to its end: ${error}`);
      }
      return notes;
    });
}

/** A minute that was not over counts the next time. */
function summedUp(minutes: readonly NotedMinute[], isNew: (end: Date) => boolean): DatedReading[] {
  const parts = Array.from({ length: Math.ceil(minutes.length / minutesTogether) }, (_, part) =>
    minutes.slice(part * minutesTogether, (part + 1) * minutesTogether),
  );
  return parts.flatMap((part) =>
    summaries.flatMap(({ code, counts, together }) => {
      const counted = part.filter((minute) => isNew(addMinutes(minute.start, 1)) && counts(minute[code]));
      if (counted.length === 0) return [];
      const value = Math.round(together(counted.map((minute) => minute[code])));
      const date = startOfMinute(mean(counted.map(({ start }) => start.getTime())));
      return { date, reading: { [code]: String(value) } };
    }),
  );
}

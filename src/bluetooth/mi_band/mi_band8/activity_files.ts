import { addMinutes, max, startOfMinute } from 'date-fns';
import { mean } from '@/utils/mean';
import type { DatedReading, SleepPeriod } from '../../generic_device.model';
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
  /** When the file begins that has told it: who falls asleep again can find the rest there. */
  sleepFile: Date | null;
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

/** What the files say of the period; when the last night ended that is told by now, and which file told it. */
export function readingsIn(
  files: readonly ActivityFile[],
  { since, sleepSince, sleepFile, until }: Period,
  log: (message: string) => void,
): { readings: readonly DatedReading[] } & Pick<Period, 'sleepSince' | 'sleepFile'> {
  const isNew = (time: Date) => time >= since && time < until;
  const isNewlyOver = (end: Date) => end > since && end <= until;
  const samples = notesIn(files, 'samples', ({ content }) => measuredIn(content), log).flat();
  const minutes = notesIn(files, 'minutes', ({ id, content }) => minutesIn(id, content), log);
  const nights = notesIn(files, 'sleep', ({ id, content }) => [{ id, ...nightIn(id, content) }], log)
    .flat()
    .filter(({ wakeUp }) => wakeUp > sleepSince && addMinutes(wakeUp, wakingMinutes) <= until)
    .sort((one, other) => one.wakeUp.getTime() - other.wakeUp.getTime());
  const isPartlyTold = ({ timestamp }: XiaomiActivityFileId) => timestamp.getTime() === sleepFile?.getTime();
  const lastNight = nights.at(-1);

  // One reading replaces another of the same minute: a mean makes way for what the wearer had measured.
  const isMeasured = ({ reading, date }: DatedReading) =>
    samples.some(({ code, time }) => code in reading && startOfMinute(time).getTime() === date.getTime());
  const readings: DatedReading[] = [
    ...samples
      .filter(({ time }) => isNew(time))
      .map(({ code, value, time }) => ({ date: startOfMinute(time), reading: { [code]: String(value) } })),
    ...minutes.flatMap((file) => summedUp(file, isNewlyOver)).filter((reading) => !isMeasured(reading)),
    ...nights.map(({ id, wakeUp, periods }) => ({
      date: wakeUp,
      reading: isPartlyTold(id) ? periodsAfter(sleepSince, periods) : periods,
    })),
  ];
  return {
    readings: readings.sort((one, other) => one.date.getTime() - other.date.getTime()),
    sleepSince: lastNight?.wakeUp ?? sleepSince,
    sleepFile: lastNight?.id.timestamp ?? sleepFile,
  };
}

const periodsAfter = (moment: Date, periods: readonly SleepPeriod[]) =>
  periods
    .filter(({ end }) => end > moment)
    .map((period) => ({ ...period, start: max([period.start, moment]) }));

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
function summedUp(minutes: readonly NotedMinute[], isNewlyOver: (end: Date) => boolean): DatedReading[] {
  const parts = Array.from({ length: Math.ceil(minutes.length / minutesTogether) }, (_, part) =>
    minutes.slice(part * minutesTogether, (part + 1) * minutesTogether),
  );
  return parts.flatMap((part) =>
    summaries.flatMap(({ code, counts, together }) => {
      const counted = part.filter(
        (minute) => isNewlyOver(addMinutes(minute.start, 1)) && counts(minute[code]),
      );
      if (counted.length === 0) return [];
      const value = Math.round(together(counted.map((minute) => minute[code])));
      const date = startOfMinute(mean(counted.map(({ start }) => start.getTime())));
      return { date, reading: { [code]: String(value) } };
    }),
  );
}

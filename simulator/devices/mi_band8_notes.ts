import { addMinutes, startOfMinute, subMinutes } from 'date-fns';
import { lowAndHigh } from './bytes';
import { fourBytes } from './noting_band';

// The files in which the Mi Band 8 notes what its wearer does.

/** 0 stands for what was not measured. */
export interface Minute {
  steps: number;
  pulse: number;
  oxygen: number;
}

/** What the wearer has had measured. */
export interface Sample {
  time: Date;
  pulse?: number;
  oxygen?: number;
}

export interface Night {
  bedTime: Date;
  wakeUp: Date;
  /** How deep the sleep was, from 0 for awake to 3 for dreams, and for how many minutes. */
  stages: readonly (readonly [stage: number, minutes: number])[];
}

export interface BandFile {
  start: Date;
  id: readonly number[];
  bytes: readonly number[];
}

const kind = { minutes: 0x00, samples: 0x18, sleep: 0x20 };

const seconds = (date: Date) => fourBytes(Math.floor(date.getTime() / 1000));
const highFirst = (...values: number[]) => values.flatMap((value) => [value >> 8, value & 0xff]);

function file(start: Date, version: number, kindOfFile: number, content: readonly number[]): BandFile {
  const quartersFromUtc = (-start.getTimezoneOffset() / 15) & 0xff;
  const id = [...seconds(start), quartersFromUtc, version, kindOfFile];
  const unreadChecksum = [0, 0, 0, 0];
  return { start, id, bytes: [...id, 0, ...content, ...unreadChecksum] };
}

/** What belongs to one day goes into one file. */
function byDay<Note extends { time: Date }>(notes: readonly Note[]): Note[][] {
  const days = new Map<string, Note[]>();
  for (const note of notes) {
    const day = note.time.toDateString();
    days.set(day, [...(days.get(day) ?? []), note]);
  }
  return [...days.values()];
}

/** The last minute has just ended. */
export function minuteFiles(minutes: readonly Minute[], until: Date): BandFile[] {
  const first = subMinutes(startOfMinute(until), minutes.length);
  return byDay(minutes.map((minute, index) => ({ ...minute, time: addMinutes(first, index) }))).map((ofDay) =>
    file(ofDay[0].time, 3, kind.minutes, [0xb8, 0x88, 0xc8, 0x8c, 0x88, ...ofDay.flatMap(minuteRecord)]),
  );
}

/** Of a minute with steps there is a byte more. */
function minuteRecord({ steps, pulse, oxygen }: Minute) {
  const more = steps > 0 ? [7] : [];
  const flag = more.length > 0 ? 0x4000 : 0;
  return [...lowAndHigh(steps | flag), 1, 2, 3, 3, pulse, 4, 5, 5, oxygen, 6, ...more];
}

/** A value settles within some seconds, and the band notes that too. */
export function sampleFiles(samples: readonly Sample[]): BandFile[] {
  const sample = (time: Date, form: number, value = 0) =>
    value === 0 ? [] : [...seconds(time), form, ...(form >> 4 === 2 ? lowAndHigh(value) : [value])];
  return byDay(samples).map((ofDay) =>
    file(ofDay[0].time, 1, kind.samples, [
      0,
      ...ofDay.flatMap(({ time, pulse, oxygen }) => {
        const earlier = new Date(time.getTime() - 5000);
        return [
          ...sample(earlier, 0x21, pulse && pulse + 30),
          ...sample(time, 0x21, pulse),
          ...sample(time, 0x12, oxygen),
          ...sample(time, 0x13, 50),
        ];
      }),
    ]),
  );
}

const packet = (time: Date, kindOfPacket: number, content: readonly number[]) => [
  ...[0xfb, 0xfa, 0xfc, 0xff, 0],
  ...[...seconds(time), 0, 0, 0, 0],
  ...[0, kindOfPacket],
  ...highFirst(content.length),
  ...content,
];

export function sleepFile({ bedTime, wakeUp, stages }: Night): BandFile {
  const heartRates = [0, 0, ...lowAndHigh(3), 0, 0, 0, 0, 60, 58, 57];
  const snoring = [0, 0, ...lowAndHigh(1), 0, 0, 0, 0, 1, 2, 3, 4];
  const lasted = (wanted: number) =>
    stages.reduce((sum, [stage, length]) => sum + (stage === wanted ? length : 0), 0);
  const summary = highFirst(
    lasted(0) + lasted(1) + lasted(2) + lasted(3),
    lasted(0),
    lasted(1),
    lasted(3),
    lasted(2),
  );
  return file(bedTime, 4, kind.sleep, [
    ...[0x14, 0, ...seconds(bedTime), ...seconds(wakeUp), 0],
    ...heartRates,
    ...snoring,
    ...packet(bedTime, 2, []),
    ...packet(bedTime, 16, [0, ...summary, 0, 0]),
    ...packet(
      bedTime,
      17,
      stages.flatMap(([stage, length]) => highFirst((stage << 12) | length)),
    ),
  ]);
}

/*
 * Works out daily readings for a person from the usual values in the person's traits. For each day
 * and each usual group, seededMeasurements takes the time and swing from habits and the decimals
 * from groups, then adds a drift that follows a sine. Nothing is random, so the same person and
 * day give the same readings. Ids are left out because PlatformData numbers the readings as it
 * adds them.
 */
import { addDays, format } from 'date-fns';
import type { DemoPerson } from '../people';
import { groups } from './groups';

export interface SleepStage {
  startTime: string;
  endTime: string;
  stage: string;
}

export interface Measurement {
  id: number;
  /** Whose measurement it is, and who took it. */
  username: string;
  takenBy: string;
  group: string;
  /** Local time, as "yyyy-MM-ddTHH:mm:ss". */
  date: string;
  values: string[];
  sleepData: SleepStage[] | null;
  manual: boolean;
  mac: string;
  comment: string | null;
}

/** At which time of the day each group is measured, and how far its values swing. */
const habits: Record<string, { at: string; swing: number }> = {
  BLP: { at: '08:10:00', swing: 12 },
  HBR: { at: '08:11:00', swing: 6 },
  GLC: { at: '07:30:00', swing: 24 },
  WGT: { at: '07:05:00', swing: 0.6 },
  TMP: { at: '19:20:00', swing: 0.4 },
  SPO: { at: '19:25:00', swing: 1.5 },
  SC: { at: '21:45:00', swing: 2200 },
  SLP: { at: '06:50:00', swing: 0 },
};

const bluetoothSource: Record<string, string> = {
  BLP: '020000000080',
  HBR: '020000000080',
  TMP: '020000000020',
  SPO: '020000000200',
};

/**
 * The stages join without a gap from 23:05 on the evening before to 06:35, which is before the
 * 06:50 at which the sleep reading is dated.
 */
const night = (day: Date): SleepStage[] => {
  const before = format(addDays(day, -1), 'yyyy-MM-dd');
  const date = format(day, 'yyyy-MM-dd');
  return [
    { startTime: `${before}T23:05:00`, endTime: `${date}T01:35:00`, stage: 'LIGHT' },
    { startTime: `${date}T01:35:00`, endTime: `${date}T03:05:00`, stage: 'DEEP' },
    { startTime: `${date}T03:05:00`, endTime: `${date}T03:35:00`, stage: 'AWAKE' },
    { startTime: `${date}T03:35:00`, endTime: `${date}T06:35:00`, stage: 'LIGHT' },
  ];
};

/** A person's readings up to yesterday; the latest are the person's usual values. */
export function seededMeasurements(person: DemoPerson, today: Date): Omit<Measurement, 'id'>[] {
  const { usual = {}, daysOfReadings = 7 } = person.traits;
  const found: Omit<Measurement, 'id'>[] = [];
  // Goes from the oldest day to yesterday, so ids given in this order rise from day to day.
  for (let daysAgo = daysOfReadings; daysAgo >= 1; daysAgo--) {
    const day = addDays(today, -daysAgo);
    for (const [group, values] of Object.entries(usual)) {
      // A usual group needs an entry in both habits and groups; without one this throws.
      const { at, swing } = habits[group]!;
      // The decimals of the group's first type apply to all its values.
      const decimals = Object.values(groups[group]!.types)[0]!;
      // Zero when daysAgo is 1, which leaves yesterday at the usual values. Two days ago a blood
      // pressure of 130 gets sin(1.3) * 12, about 11.6, and becomes "142.0". Both pressures shift
      // by the same amount.
      const drift = Math.sin((daysAgo - 1) * 1.3) * swing;
      // A group without a Bluetooth source counts as typed by hand, and its mac then holds a label
      // such as "Manual Glucose".
      const mac = bluetoothSource[group];
      found.push({
        username: person.username,
        takenBy: person.username,
        group,
        date: `${format(day, 'yyyy-MM-dd')}T${at}`,
        values: values.map((value) => Number((value + drift).toFixed(decimals)).toFixed(1)),
        sleepData: group === 'SLP' ? night(day) : null,
        manual: mac === undefined,
        mac: mac ?? groups[group]!.typedAs!,
        comment: group === 'GLC' && daysAgo % 5 === 0 ? 'Before breakfast' : null,
      });
    }
  }
  return found;
}

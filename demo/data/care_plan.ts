import { addDays, addHours, addMinutes, addWeeks, startOfDay } from 'date-fns';
import { activityCategories } from './activities';

export type Repetition = 'single' | 'hourly' | 'daily' | 'weekly';

/** A task of someone's care plan, once or as a series. */
export interface CareTask {
  id: number;
  patient: string;
  /** Who carries it out. */
  executant: string;
  creator: string;
  /** Among the activities. */
  idDefinition: number;
  category: string;
  title: string;
  description: string;
  /** What to measure, for a measurement. */
  dataTypeGroupCode: string | null;
  /** Medicine, form, dose and instructions, for a medication. */
  medication: { name: string; form: string; dosage: string; indications: string } | null;
  firstBegin: Date;
  minutes: number;
  repeats: Repetition;
  /** Every so many hours, days or weeks. */
  every: number;
  /** How often it is due within one period. */
  timesPeriod: number;
  /** A series ends after so many occurrences, or on a day, or never. */
  endsAfter: number | null;
  lastDay: Date | null;
  /** How long before its begin it alerts. */
  alertMinutes: number;
  /** Occurrences that were moved, by their number. */
  moved: Record<number, Pick<Occurrence, 'begin' | 'end'>>;
}

/** One occurrence: its number in the series, counted from 0, and its time. */
export interface Occurrence {
  task: CareTask;
  period: number;
  begin: Date;
  end: Date;
}

const measurementOf = (groupCode: string | null | undefined) =>
  activityCategories[0]!.activities.find((each) => each.dataTypeGroupCode === groupCode)?.id ?? 0;

const later = { single: (date: Date) => date, hourly: addHours, daily: addDays, weekly: addWeeks };

/** When the occurrence would begin if it was not moved; undefined after the end of the series. */
function regularBegin({ firstBegin, repeats, every, endsAfter, lastDay }: CareTask, period: number) {
  const count = repeats === 'single' ? 1 : (endsAfter ?? Number.POSITIVE_INFINITY);
  if (period < 0 || period >= count) return undefined;
  const begin = later[repeats](firstBegin, period * every);
  return lastDay && begin >= addDays(startOfDay(lastDay), 1) ? undefined : begin;
}

export function occurrence(task: CareTask, period: number): Occurrence | undefined {
  const begin = regularBegin(task, period);
  const times = task.moved[period] ?? (begin && { begin, end: addMinutes(begin, task.minutes) });
  return times && { task, period, ...times };
}

/** Every occurrence that touches the days from `first` to `last`, both included. */
export function occurrencesBetween(task: CareTask, first: Date, last: Date): Occurrence[] {
  const from = startOfDay(first);
  const until = addDays(startOfDay(last), 1);
  const periods = new Set(Object.keys(task.moved).map(Number));
  for (let period = 0; ; period++) {
    const begin = regularBegin(task, period);
    if (!begin || begin >= until) break;
    periods.add(period);
  }
  return [...periods]
    .map((period) => occurrence(task, period)!)
    .filter(({ begin, end }) => begin < until && end >= from);
}

export function carePlan(today: Date): CareTask[] {
  const at = (daysFromToday: number, hour: number, minute = 0) =>
    addMinutes(addDays(startOfDay(today), daysFromToday), hour * 60 + minute);
  const seriesStart = -30;
  const task = (id: number, differences: Partial<CareTask>): CareTask => ({
    id,
    patient: 'anna',
    executant: 'anna',
    creator: 'marco',
    category: '1',
    title: 'measurement',
    description: '',
    dataTypeGroupCode: null,
    medication: null,
    firstBegin: at(seriesStart, 8),
    minutes: 30,
    repeats: 'daily',
    every: 1,
    timesPeriod: 1,
    endsAfter: null,
    lastDay: null,
    alertMinutes: 15,
    moved: {},
    idDefinition: measurementOf(differences.dataTypeGroupCode),
    ...differences,
  });
  const visit = { category: '5', idDefinition: 501, repeats: 'single', title: 'Home visit' } as const;
  const call = {
    category: '4',
    idDefinition: 401,
    repeats: 'single',
    title: 'Video call',
    executant: 'marco',
  } as const;
  return [
    // Open the whole day, so that there is always something to measure.
    task(810, { dataTypeGroupCode: 'BLP', firstBegin: at(seriesStart, 0, 5), minutes: 23 * 60 + 50 }),
    task(811, {
      dataTypeGroupCode: 'GLC',
      description: 'Before each meal',
      firstBegin: at(seriesStart, 7),
      minutes: 14 * 60,
      timesPeriod: 3,
    }),
    task(812, {
      category: '2',
      idDefinition: 201,
      title: 'Ramipril',
      medication: { name: 'Ramipril', form: 'tablet', dosage: '5 mg', indications: 'With a glass of water' },
      repeats: 'hourly',
      every: 12,
    }),
    task(813, {
      category: '3',
      idDefinition: 301,
      title: 'A walk',
      description: 'Twenty minutes at your own pace',
      firstBegin: at(seriesStart, 16),
    }),
    task(814, { dataTypeGroupCode: 'WGT', firstBegin: at(-28, 7), minutes: 120, repeats: 'weekly' }),
    task(901, { ...call, description: 'How was your week?', firstBegin: at(0, 15) }),
    task(902, { ...visit, executant: 'tessa', firstBegin: at(1, 10), minutes: 60 }),
    task(903, {
      patient: 'henk',
      executant: 'henk',
      dataTypeGroupCode: 'BLP',
      firstBegin: at(seriesStart, 9),
    }),
    task(904, { ...call, patient: 'oscar', firstBegin: at(0, 11) }),
  ];
}

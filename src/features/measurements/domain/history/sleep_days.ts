import { eachDayOfInterval, isSameDay } from 'date-fns';
import type { MeasurementModel } from '@/models/measurement.model';
import type { SleepDataModel } from '@/models/sleep_data.model';
import { SleepStage, SleepStageExtension } from '@/models/sleep_stage';
import * as Utils from '@/utils/utils';
import { momentOf } from './measured_values';
import type { Period } from './period';

/** The nights and naps that ended on one day. */
export interface SleepDay {
  readonly day: Date;
  readonly sessions: readonly MeasurementModel[];
  /** Asleep, of all sessions together. */
  readonly minutes: number;
}

/** Where no parts are known, there are the light and the deep minutes. */
export const minutesAsleep = ({ hasSleepData, totalSleepTime, values }: MeasurementModel): number =>
  hasSleepData ? totalSleepTime : Number(Utils.getMeasurementValue(values)) || 0;

export const sleepDays = (measurements: readonly MeasurementModel[], period: Period): SleepDay[] =>
  eachDayOfInterval(period).map((day) => {
    const sessions = measurements.filter(
      (measurement) => measurement.isNight && isSameDay(momentOf(measurement), day),
    );
    return { day, sessions, minutes: sessions.reduce((sum, session) => sum + minutesAsleep(session), 0) };
  });

export interface StagePart {
  readonly stage: SleepStage;
  readonly minutes: number;
}

const stageOf = ({ stage }: SleepDataModel) => SleepStageExtension.fromString(stage);

/** The parts of a session that were spent in bed, in a known stage. */
export const partsInBed = (session: MeasurementModel) =>
  (session.sleepData ?? []).filter(
    (part) => ![SleepStage.outOfBed, SleepStage.unknown].includes(stageOf(part)),
  );

/** A night of which no stages are known: a typed one, or what a band has told of it. */
export const isSimpleSession = ({ sleepData, hasSleepData }: MeasurementModel) =>
  !hasSleepData || (sleepData!.length === 1 && sleepData![0].stage === 'SLEEPING');

/** The parts as they follow each other on a chart, without the time between them. */
export const toStageParts = (parts: readonly SleepDataModel[]): StagePart[] =>
  parts.map((part) => ({ stage: stageOf(part), minutes: Math.trunc(part.durationMs / 60_000) }));

interface StageShare extends StagePart {
  /** From 0 to 1, of all parts. */
  readonly share: number;
}

/** How long each stage lasted altogether; those without a whole minute are left out. */
export function stageShares(parts: readonly SleepDataModel[], stages: readonly SleepStage[]): StageShare[] {
  const lengthOf = (some: readonly SleepDataModel[]) => some.reduce((sum, part) => sum + part.durationMs, 0);
  const total = lengthOf(parts);
  return stages
    .map((stage) => {
      const length = lengthOf(parts.filter((part) => stageOf(part) === stage));
      return { stage, minutes: Math.round(length / 60_000), share: length / total };
    })
    .filter(({ minutes }) => minutes > 0);
}

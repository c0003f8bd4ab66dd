import { eachDayOfInterval, isSameDay } from 'date-fns';
import type { MeasurementModel } from '@/models/measurement.model';
import type { SleepDataModel } from '@/models/sleep_data.model';
import { SleepStage, SleepStageExtension } from '@/models/sleep_stage';
import { momentOf } from './measured_values';
import type { Period } from './period';

/** The nights and naps that ended on one day. */
export interface SleepDay {
  readonly day: Date;
  readonly sessions: readonly MeasurementModel[];
  /** Of all sessions together. */
  readonly minutes: number;
}

export const sleepDays = (measurements: readonly MeasurementModel[], period: Period): SleepDay[] =>
  eachDayOfInterval(period).map((day) => {
    const sessions = measurements.filter(
      (measurement) => measurement.hasSleepData && isSameDay(momentOf(measurement), day),
    );
    return { day, sessions, minutes: sessions.reduce((sum, { totalSleepTime }) => sum + totalSleepTime, 0) };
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

/** A typed night, of which no stages are known. */
export const isSimpleSession = ({ sleepData }: MeasurementModel) =>
  sleepData?.length === 1 && sleepData[0].stage === 'SLEEPING';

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

import type { MeasurementDataPoint } from '@/features/health_connect/data/measurement_data_point.model';
import { DataType } from '@/models/health_connect_data_type';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import { SleepDataModel } from '@/models/sleep_data.model';
import { SleepStage } from '@/models/sleep_stage';
import { MeasurementConstants } from '@/resources/measurement_constants';
import * as Utils from '@/utils/utils';
import { importedReading } from './imported_reading';

type Points = readonly MeasurementDataPoint[];

/** The server gets them by these names, which differ from those of fitness bands. */
const stageText = ({ values: [number] }: MeasurementDataPoint) =>
  (SleepStage[number] ?? SleepStage[SleepStage.unknown]).toUpperCase();

const part = ({ startDate, endDate }: MeasurementDataPoint, stage: string) =>
  new SleepDataModel({
    startTime: Utils.toLocalIsoString(startDate),
    endTime: Utils.toLocalIsoString(endDate),
    stage,
  });

/** "72.0", "36.65" */
const shortest = (value: number) => (Number.isInteger(value) ? value.toFixed(1) : String(value));

/** Turns what Health Connect holds into readings; nights come first. */
export function _processHealthConnectData(points: Points): MeasurementDataModel[] {
  const sessions = points.filter(({ type }) => type === DataType.sleepSession);
  const stages = points.filter(({ type }) => type === DataType.sleepStage);
  const inStages = new Map<number, Points>();
  const asOne: MeasurementDataPoint[] = [];
  for (const session of sessions) {
    const own = stages.filter(
      ({ startDate, endDate }) => startDate >= session.startDate && endDate <= session.endDate,
    );
    // Two applications may have written the same night.
    if (own.length > 0) inStages.set(session.startDate.getTime(), own);
    else asOne.push(session);
  }
  return [
    ...[...inStages.values()].map((night) => {
      const parts = night.map((stage) => part(stage, stageText(stage)));
      return importedReading(night.at(-1)!.endDate, ['SLP'], [], parts);
    }),
    ...asOne.map((session) =>
      importedReading(
        session.endDate,
        MeasurementConstants.samsungHealth[session.type],
        [],
        [part(session, 'SLEEPING')],
      ),
    ),
    ...points.flatMap((point) => toMeasurementData(point) ?? []),
  ];
}

/** Null for what is no reading of its own, and for a reading that lacks a number. */
function toMeasurementData({ type, endDate, values }: MeasurementDataPoint) {
  if ([DataType.sleepSession, DataType.sleepStage, DataType.basalMetabolicRate].includes(type)) return null;
  const codes = MeasurementConstants.samsungHealth[type];
  if (values.length < codes.length) return null;
  return importedReading(endDate, codes, values.slice(0, codes.length).map(shortest));
}

import { max } from 'date-fns';
import { HealthDataType } from '@/models/health_data_type';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import type { HealthDataPoint } from '@/platform/google_fit/google_fit';
import { MeasurementConstants } from '@/resources/measurement_constants';
import * as Utils from '@/utils/utils';
import { importedReading } from './imported_reading';

type Points = readonly HealthDataPoint[];

/** Turns what Google Fit has measured into readings. */
export function googleFitReadings(points: Points): MeasurementDataModel[] {
  const diastolic = new Map(
    points
      .filter(({ type }) => type === HealthDataType.bloodPressureDiastolic)
      .map(({ end, value }) => [end.getTime(), value]),
  );
  return withEnergyByDay(points).flatMap(({ type, value, end }) => {
    const codes = MeasurementConstants.healthDataTypeMap[type];
    if (type === HealthDataType.bloodPressureDiastolic) return [];
    if (type !== HealthDataType.bloodPressureSystolic) return importedReading(end, codes, [value.toFixed(1)]);
    // The two pressures of one measurement are two points that end at the same moment.
    const lower = diastolic.get(end.getTime());
    return lower === undefined
      ? []
      : importedReading(
          end,
          codes,
          [value, lower].map((pressure) => pressure.toFixed(0)),
        );
  });
}

/** Energy is noted by the minute: one reading a day says enough. */
function withEnergyByDay(points: Points): HealthDataPoint[] {
  const others: HealthDataPoint[] = [];
  const energyOfDay = new Map<string, HealthDataPoint>();
  for (const point of points) {
    if (point.type !== HealthDataType.activeEnergyBurned) others.push(point);
    else {
      const day = Utils.formatDate(point.end);
      const before = energyOfDay.get(day);
      energyOfDay.set(day, before ? joined(before, point) : point);
    }
  }
  return [...others, ...energyOfDay.values()];
}

const joined = (one: HealthDataPoint, other: HealthDataPoint): HealthDataPoint => ({
  ...one,
  value: one.value + other.value,
  end: max([one.end, other.end]),
});

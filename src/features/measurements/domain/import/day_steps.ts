import { addDays, isSameDay, startOfDay } from 'date-fns';
import { StringExtension } from '@/core/extensions/string_extension';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { HealthFactoryRepository } from '@/features/health_factory/data/health_factory.repository';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import * as Utils from '@/utils/utils';
import { MeasurementsRepository } from '../../data/measurements.repository';
import { valueAt } from '../history/measured_values';
import { loadWholePeriod } from '../history/whole_period';
import { importedReading } from './imported_reading';

/**
 * For each day since `start`, the steps that the phone has counted and the server doesn't have yet. Null when one of
 * the two gave no answer: steps that were sent already must not count twice.
 */
export async function unsentSteps(start: Date, now: Date): Promise<MeasurementDataModel[] | null> {
  const sent = await sentSteps(start, now);
  if (!sent) return null;
  const readings: MeasurementDataModel[] = [];
  for (let day = startOfDay(start); day <= now; day = addDays(day, 1)) {
    const counted = await getIt(HealthFactoryRepository).getTotalStepsInInterval(addDays(day, 1), day);
    if (counted === null) return null;
    const count = counted - (sent.get(Utils.formatDate(day)) ?? 0);
    if (count <= 1) continue;
    readings.push(importedReading(isSameDay(day, now) ? now : day, ['BSC'], [count.toFixed(0)]));
  }
  return readings;
}

/** What the server has of each day, from whatever source. */
async function sentSteps(startDate: Date, endDate: Date): Promise<Map<string, number> | null> {
  const period = await loadWholePeriod(getIt(MeasurementsRepository), {
    dataTypeGroups: ['SC'],
    username: sessionManager.credentials.username ?? '',
    startDate,
    endDate,
    // An earlier answer lacks what was sent since.
    isKept: false,
  });
  if (!period || period.isCutOff) return null;
  const sent = new Map<string, number>();
  for (const measurement of period.measurements) {
    const day = Utils.formatDate(StringExtension.toLocalDate(measurement.exactDate));
    sent.set(day, (sent.get(day) ?? 0) + (valueAt(measurement, 0) ?? 0));
  }
  return sent;
}

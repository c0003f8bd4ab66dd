import { startOfSecond, subDays } from 'date-fns';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { AddMeasurementHelper } from '@/features/measurements/data/add_measurement_helper';
import { MeasurementsRepository } from '@/features/measurements/data/measurements.repository';
import type { MeasurementModel } from '@/models/measurement.model';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import { measurementGroups } from '@/resources/measurement_groups';
import * as Utils from '@/utils/utils';
import { recentGlucose } from './glucose_reading';
import { activeInsulin } from './insulin_dose';
import { heldReading, type Reading, waitingReading } from './reading';

/** How the patient is, as far as a dose of insulin depends on it. */
export interface AdviceBasis {
  /** In mg/dL. */
  glucose: Reading;
  /** May still be at work. */
  earlierDose: Reading | null;
}

/**
 * Asks the server anew each time: an older answer can hide a glucose that has fallen since. Null when it can't be
 * reached, has no recent glucose, or doesn't know the newest one yet, which waits on the phone.
 */
export async function loadAdviceBasis(): Promise<AdviceBasis | null> {
  try {
    const { username, entity } = sessionManager.credentials;
    const [last, waiting] = await Promise.all([
      getIt(MeasurementsRepository).getLastMeasurements(username ?? '', { isKept: false }),
      AddMeasurementHelper.getDataBaseMeasurements(Number(entity)),
    ]);
    const glucose = last && recentGlucose(last);
    if (!glucose || waitingOf('GLC', waiting).some((other) => isNewer(other, glucose))) return null;
    const doses = await lastDoses(last, username ?? '');
    return doses && { glucose, earlierDose: activeInsulin([...doses, ...waitingOf('INS', waiting)]) };
  } catch (error) {
    Utils.logFailure(error);
    return null;
  }
}

const waitingOf = (group: 'GLC' | 'INS', waiting: readonly MeasurementDataModel[]) =>
  waiting
    .filter(({ dataType: [first] }) => first === measurementGroups[group].dataTypes[0])
    .flatMap((measurement) => waitingReading(measurement) ?? []);

/** The server keeps whole seconds. */
const isNewer = (one: Reading, other: Reading) => startOfSecond(one.date) > other.date;

/** A recorded dose of 0 says nothing about the one before it. */
async function lastDoses(last: readonly MeasurementModel[], username: string) {
  const doses = last
    .filter(({ dataTypeGroupCode }) => dataTypeGroupCode === 'INS')
    .map((measurement) => heldReading(measurement));
  if (doses.every((dose) => dose?.value !== 0)) return doses;
  const today = new Date();
  const history = await getIt(MeasurementsRepository).getMeasurementsHistory({
    ...{ dataTypeGroups: ['INS'], startDate: subDays(today, 1), endDate: today },
    ...{ username, isKept: false },
  });
  return history?.map(heldReading) ?? null;
}

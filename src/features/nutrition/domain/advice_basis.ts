import { addDays, startOfSecond, subDays } from 'date-fns';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { AddMeasurementHelper } from '@/features/measurements/data/add_measurement_helper';
import { MeasurementsRepository } from '@/features/measurements/data/measurements.repository';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import { measurementGroups } from '@/resources/measurement_groups';
import * as Utils from '@/utils/utils';
import { type Doubt, doubtOf, isCalledNew } from './glucose_doubt';
import { type GlucoseReading, recentGlucose } from './glucose_reading';
import { type ActiveInsulin, activeInsulin } from './insulin_dose';
import { heldReading, type Reading, waitingReading } from './reading';

/** How the patient is, as far as a dose of insulin depends on it. */
export interface AdviceBasis {
  /** In mg/dL. */
  glucose: GlucoseReading;
  /** The patient has to say first whether the glucose is new. */
  doubt: Doubt | null;
  activeInsulin: ActiveInsulin | null;
  /** Earlier doses carry an hour that can hide them. */
  hasClockChanged: boolean;
}

/** So long insulin from before the change may be at work, and a little more. */
const hoursHidden = 5;

/**
 * Asks the server anew each time: an older answer can hide a glucose that has fallen since. Null when it can't be
 * reached, has no recent glucose, or doesn't know the newest one yet, which waits on the phone.
 */
export async function loadAdviceBasis(): Promise<AdviceBasis | null> {
  try {
    const { entity, username: ownName } = sessionManager.credentials;
    const username = ownName ?? '';
    const repository = getIt(MeasurementsRepository);
    const [last, doses, devices, waiting] = await Promise.all([
      repository.getLastMeasurements(username, { isKept: false }),
      latestDoses(username),
      repository.getMeasurementDevices({ username }),
      AddMeasurementHelper.getDataBaseMeasurements(Number(entity)),
    ]);
    const glucose = last && recentGlucose(last);
    if (!glucose || isCalledNew(glucose) === false || !doses) return null;
    if (waitingOf('GLC', waiting).some((other) => isNewer(other, glucose))) return null;
    return {
      glucose,
      doubt: doubtOf(glucose, devices),
      activeInsulin: activeInsulin([...doses, ...waitingOf('INS', waiting)]),
      hasClockChanged: ConfigHolder.hasClockChangedWithin(hoursHidden),
    };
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

/** Null when they can't be loaded. After a journey to the west, one can be dated tomorrow. */
async function latestDoses(username: string) {
  const today = new Date();
  const history = await getIt(MeasurementsRepository).getMeasurementsHistory({
    ...{ dataTypeGroups: ['INS'], startDate: subDays(today, 1), endDate: addDays(today, 1) },
    ...{ username, isKept: false },
  });
  return history?.map(heldReading) ?? null;
}

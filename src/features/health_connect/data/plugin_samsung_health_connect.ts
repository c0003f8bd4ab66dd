import { DataType } from '@/models/health_connect_data_type';
import type { HealthConnectRecord } from '@/platform/health_connect/health_connect';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import type { MeasurementDataPoint } from './measurement_data_point.model';

/** What the application reads, in this order. The stages of a night come with it. */
export const readTypes: readonly DataType[] = [
  DataType.bloodGlucose,
  DataType.oxygenSaturation,
  DataType.bloodPressure,
  DataType.sleepSession,
  DataType.weight,
  DataType.bodyFat,
  DataType.basalMetabolicRate,
];

const knownTypes = Object.values(DataType);

function toNumber(value: number | string) {
  const number = Number(value);
  if (value === '' || !Number.isFinite(number)) throw new TypeError('Invalid double');
  return number;
}

function toDate(milliseconds: number) {
  const date = new Date(milliseconds);
  if (Number.isNaN(date.getTime())) throw new TypeError('Invalid date');
  return date;
}

function toDataPoint({ type, start_date, end_date, values }: HealthConnectRecord): MeasurementDataPoint {
  const known = knownTypes.find((name) => name === type);
  if (!known) throw new TypeError(`Unknown type "${type}"`);
  return {
    type: known,
    startDate: toDate(start_date),
    endDate: toDate(end_date),
    values: values.filter((value) => value !== null && value !== undefined).map(toNumber),
  };
}

/** One record that makes no sense must not hide the others. */
function readOrSkip(record: HealthConnectRecord): MeasurementDataPoint[] {
  try {
    return [toDataPoint(record)];
  } catch (error) {
    void Utils.logError(`A record of Health Connect cannot be read: ${error}`);
    return [];
  }
}

/** Speaks with the phone's Health Connect, which needs to know first what it will be asked for. */
export class PluginSamsungHealthConnect {
  /** Null where there is none. */
  checkHealthConnectAvailability() {
    return platform.healthConnect.checkForHealthConnect();
  }

  /** Gives the phone a list of types unless it has one. Answers whether it has one now. */
  async checkIfPermissionsExists(types: readonly DataType[]): Promise<boolean> {
    const { healthConnect } = platform;
    if ((await healthConnect.checkPermissionListNotEmpty()) !== false) return true;
    return (await healthConnect.setPermissionsList({ permissions: [...types] })) === true;
  }

  async requestHealthConnectPermissions() {
    if (!(await this.checkIfPermissionsExists(readTypes))) return null;
    return platform.healthConnect.requestPermission();
  }

  async checkGrantedPermissions() {
    if (!(await this.checkIfPermissionsExists(readTypes))) return false;
    return (await platform.healthConnect.getGrantedPermissions()) === true;
  }

  async getMeasurements(type: DataType, start: Date, end: Date): Promise<MeasurementDataPoint[]> {
    if (!(await this.checkIfPermissionsExists([type]))) return [];
    const records = await platform.healthConnect.readMeasurements({
      measurementType: type,
      dateStart: start.getTime(),
      dateEnd: end.getTime(),
    });
    return (records ?? []).flatMap(readOrSkip);
  }

  revokeAllPermissions() {
    return platform.healthConnect.revokeAllPermissions();
  }
}

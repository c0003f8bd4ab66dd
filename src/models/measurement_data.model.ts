import { formatMinutesToHoursAndMinutes } from '@/utils/measurement_labels';
import { MeasurementValueState, stateOfValues, type ValueBounds } from './measurement_value_state';
import { flag, listOf, nested, omittable, optional, record, text, withDefault } from './record';
import { SleepDataModel } from './sleep_data.model';

const { criticallyHigh, criticallyLow, high, low } = MeasurementValueState;

/** A measurement on its way to the server: read from a device, typed, or taken from a health store. */
export class MeasurementDataModel extends record({
  /** Local time without a zone: "2024-03-05T08:30:12.345". */
  date: text,
  /** The values as decimal texts; empty for a night's sleep. */
  data: listOf(text),
  /** The code of each value, in the same order. */
  dataType: listOf(text),
  /** The device's address without colons, "API" for a health store, or what was typed: "Manual Glucose". */
  mac: text,
  /** Ticked by the user. */
  shouldSend: withDefault(flag, true),
  manual: withDefault(flag, false),
  /** Ticked for the comment that is being written. */
  shouldAddComment: withDefault(flag, false),
  successfullySent: withDefault(flag, false),
  /** The server has named it as one that it doesn't take. */
  isRefused: omittable(flag),
  comment: optional(text),
  sleepDataList: optional(listOf(nested(() => SleepDataModel))),
}) {
  /** What a driver delivers for a device that holds no new reading. */
  static noData() {
    return new MeasurementDataModel({ date: '', data: ['noData'], dataType: [], mac: '' });
  }

  /** What a driver delivers for a fitness band whose key is missing or refused. */
  static noKey() {
    return new MeasurementDataModel({ date: '', data: ['noKey'], dataType: [], mac: '' });
  }

  get hasSleepData() {
    return Boolean(this.sleepDataList?.length);
  }

  /** In minutes, without the time awake; of each part only the full ones count. */
  get totalSleepTime() {
    const parts = (this.sleepDataList ?? []).filter(({ isAsleep }) => isAsleep);
    return parts.reduce((sum, { durationMs }) => sum + Math.trunc(durationMs / 60_000), 0);
  }

  get formattedTotalSleepTime() {
    return formatMinutesToHoursAndMinutes(this.totalSleepTime);
  }

  /** Equal for the same values, measured at the same moment by the same device, whatever is ticked or noted. */
  get identity() {
    return JSON.stringify([this.date, this.mac, this.data, this.dataType, this.sleepDataList]);
  }

  /** Whether it takes the place of an earlier one: a device that is read again delivers the same moment again. */
  replaces(earlier: MeasurementDataModel) {
    if (earlier.date !== this.date || earlier.mac !== this.mac) return false;
    // What was typed or imported can stand beside others of the same moment.
    if (this.manual || this.mac === 'API') return this.identity === earlier.identity;
    return (this.hasSleepData && earlier.hasSleepData) || earlier.dataType[0] === this.dataType[0];
  }

  /** 0 good, 1 alert, 2 critical. */
  getMeasurementState(thresholds: readonly ValueBounds[]): 0 | 1 | 2 {
    const state = stateOfValues(this.data, thresholds);
    if (state === criticallyHigh || state === criticallyLow) return 2;
    return state === high || state === low ? 1 : 0;
  }
}

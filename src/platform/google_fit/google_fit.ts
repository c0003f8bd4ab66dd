import type { HealthDataType } from '@/models/health_data_type';

/** A physical activity. All times are milliseconds. */
export interface RecordedActivity {
  /** Since 1970, as `end_time`. */
  start_time: number;
  end_time: number;
  /** Without the pauses. */
  duration: number;
  /** The name of its kind, such as "WALKING"; "null" when it has none. */
  activity_type: string;
}

/**
 * Something measured, in the unit of the server: glucose in mg/dL, pressure in mmHg, weight in kg, temperature in
 * ºC, energy in kcal, shares in percent.
 */
export interface HealthDataPoint {
  type: HealthDataType;
  value: number;
  start: Date;
  end: Date;
}

/**
 * The phone's Google Fit. A call fails where there is none, and reading without the person's permission does too.
 * Null means that it gave no answer.
 */
export interface GoogleFit {
  isAvailable(): Promise<boolean>;

  /** Asks the person for access, unless it is granted already. */
  requestAuthorization(): Promise<boolean | null>;
  checkPermissions(): Promise<boolean | null>;
  revokePermissions(): Promise<boolean | null>;

  /** What ended between the two moments. `activities` is always empty: every kind is wanted. */
  getActivities(wanted: {
    activities: string[];
    startTime: number;
    endTime: number;
  }): Promise<RecordedActivity[] | null>;
  /** Begins to record an activity of this kind. */
  startActivity(kind: { activity: string }): Promise<boolean | null>;
  /** What was recorded since then. */
  stopActivity(): Promise<RecordedActivity | null>;

  /** What was measured between the two moments. */
  getHealthData(types: readonly HealthDataType[], start: Date, end: Date): Promise<HealthDataPoint[]>;
  getTotalSteps(start: Date, end: Date): Promise<number | null>;
}

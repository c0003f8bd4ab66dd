/*
 * Fills test versions of Google Fit and Health Connect with three weeks of made-up measurements,
 * then lets later calls add more, as if a scale, a watch or a walk had just produced them. The
 * constructor goes from 21 days ago up to yesterday, so today starts empty. Values swing with a
 * sine of the day's distance rather than by chance, which makes them the same on each run. Sleep
 * goes to Health Connect, heart rate and walking to Google Fit, weight to both.
 */
import { DataType } from '@/models/health_connect_data_type';
import { HealthDataType } from '@/models/health_data_type';
import { SleepStage } from '@/models/sleep_stage';
import { TestGoogleFit } from '@/platform/testing/test_google_fit';
import { TestHealthConnect } from '@/platform/testing/test_health_connect';

const minuteMs = 60_000;
const hourMs = 60 * minuteMs;
const daysOfData = 21;

/** A night of seven hours and a half: each stage with its minutes. */
const night: readonly [SleepStage, number][] = [
  [SleepStage.light, 150],
  [SleepStage.deep, 80],
  [SleepStage.outOfBed, 10],
  [SleepStage.light, 120],
  [SleepStage.rem, 75],
  [SleepStage.awake, 15],
];

/** What scale, watch and other applications write into the phone's two health stores. */
export class HealthStores {
  readonly healthConnect = new TestHealthConnect();
  readonly googleFit = new TestGoogleFit();

  constructor(now = new Date()) {
    for (let daysAgo = daysOfData; daysAgo >= 1; daysAgo--) {
      // Local time on that day. A day of zero or less rolls back into the month before: on 3
      // March, 3 days ago is day 0, the last of February.
      const at = (hour: number, minute = 0) =>
        new Date(now.getFullYear(), now.getMonth(), now.getDate() - daysAgo, hour, minute);
      // Between -1 and 1, so the weight stays within 68.1 to 69.1 and glucose within 92 to 120.
      const drift = Math.sin(daysAgo * 1.3);
      this.sleep(at(6, 50));
      this.weigh(Math.round((68.6 + drift * 0.5) * 10) / 10, at(7, 5));
      this.addRecord(DataType.bloodGlucose, at(7, 30), Math.round(106 + drift * 14));
      this.addRecord(
        DataType.bloodPressure,
        at(8, 10),
        Math.round(126 + drift * 8),
        Math.round(81 + drift * 5),
      );
      for (const hour of [9, 12, 15, 18, 21]) {
        this.addPoint(HealthDataType.heartRate, at(hour), Math.round(70 + drift * hour));
        this.walkSteps(Math.round(900 + drift * 250), at(hour, 20));
      }
      if (daysAgo % 3 === 0) this.walk(40, at(17, 40));
    }
  }

  /** The scale writes into both stores. */
  weigh(kilograms: number, at = new Date()) {
    this.addRecord(DataType.weight, at, kilograms);
    this.addPoint(HealthDataType.weight, at, kilograms);
  }

  /** A night that ends now. */
  sleep(end = new Date()) {
    const length = night.reduce((sum, [, minutes]) => sum + minutes * minuteMs, 0);
    let start = end.getTime() - length;
    // Has to be built before the stages, which move `start` on; built after them it would begin
    // where the night ends.
    const records = [{ type: DataType.sleepSession, start_date: start, end_date: end.getTime(), values: [] }];
    // Each stage begins where the one before ended: with an end at 6:50 the night starts at 23:20,
    // light sleep lasts until 1:50 and deep sleep until 3:10.
    const stages = night.map(([stage, minutes]) => {
      const record = { type: DataType.sleepStage, start_date: start, end_date: start + minutes * minuteMs };
      start = record.end_date;
      return { ...record, values: [stage] };
    });
    this.healthConnect.records.push(...records, ...stages);
  }

  walkSteps(count: number, at = new Date()) {
    this.googleFit.steps.push({ count, at });
  }

  /** A walk that ends now, with its steps. */
  walk(minutes: number, end = new Date()) {
    const duration = minutes * minuteMs;
    const [start_time, end_time] = [end.getTime() - duration, end.getTime()];
    this.googleFit.activities.push({ start_time, end_time, duration, activity_type: 'WALKING' });
    this.walkSteps(minutes * 100, end);
  }

  /** A watch that has measured the heart rate every minute. */
  wearWatch(hours: number, end = new Date()) {
    // The end is left out, so one hour gives 60 points; their values climb from 62 to 78 and start
    // over every 17 minutes.
    for (let at = end.getTime() - hours * hourMs; at < end.getTime(); at += minuteMs) {
      this.addPoint(HealthDataType.heartRate, new Date(at), 62 + (Math.round(at / minuteMs) % 17));
    }
  }

  private addRecord(type: DataType, at: Date, ...values: number[]) {
    const time = at.getTime();
    this.healthConnect.records.push({ type, start_date: time, end_date: time, values });
  }

  private addPoint(type: HealthDataType, at: Date, value: number) {
    this.googleFit.points.push({ type, value, start: at, end: at });
  }
}

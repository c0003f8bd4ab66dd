import { integer, omittable, oneOf, optional, record } from './record';

/** The server's codes, counted from 0. */
export enum PeriodicityTypeEnum {
  single,
  hourly,
  daily,
  weekly,
}

/** How a task repeats. */
export class PeriodicityModel extends record({
  type: oneOf<PeriodicityTypeEnum>([0, 1, 2, 3]),
  subtype: optional(integer),
  /** The hours, days or weeks from one repetition to the next. */
  options: omittable(integer),
  /** How often the task is due within one period. */
  timesPeriod: omittable(integer),
}) {}

import { optional, record, text } from '@/models/record';

/** One deployment of the server platform. */
export class InstancesModel extends record({ name: text, url: text, logo: optional(text) }) {}

export class MinAppVersionModel extends record({
  minAppVersionRequired: optional(text),
  appVersionRecommended: optional(text),
  urlAndroid: optional(text),
  urlIOS: optional(text),
}) {}

/** How many lines of the log an error report of this name carries. */
export interface ReportErrorLengthModel {
  readonly name: string;
  readonly value: number;
}

import { compareVersions, validateStrict } from 'compare-versions';
import { optional, record, text } from '@/models/record';

/** One deployment of the server platform. */
export class InstancesModel extends record({ name: text, url: text, logo: optional(text) }) {}

export class MinAppVersionModel extends record({
  minAppVersionRequired: optional(text),
  appVersionRecommended: optional(text),
  urlAndroid: optional(text),
  urlIOS: optional(text),
}) {
  /** Later than required is recommended, so the person may put the update off. */
  get canIgnoreUpdate() {
    const [required, recommended] = [this.minAppVersionRequired, this.appVersionRecommended];
    if (!required || !recommended) return false;
    for (const version of [required, recommended]) {
      if (!validateStrict(version)) throw new Error(`"${version}" is not a version`);
    }
    return compareVersions(recommended, required) > 0;
  }
}

/** How many lines of the log an error report of this name carries. */
export interface ReportErrorLengthModel {
  readonly name: string;
  readonly value: number;
}

import { flag } from '@/models/record';
import type { RecordedActivity } from '@/platform/google_fit/google_fit';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { ActivityDataPoint } from './activity_data_point';
import type { ActivityType } from './activity_type.enum';

/** One activity that makes no sense must not hide the others. Sleep is none, for one. */
function readOrSkip(activity: RecordedActivity): ActivityDataPoint[] {
  try {
    return [ActivityDataPoint.fromJson(activity)];
  } catch (error) {
    void Utils.logError(`An activity of Google Fit cannot be read: ${error}`);
    return [];
  }
}

/** Speaks with the phone's Google Fit about access and activities. */
export class ActivityFactory {
  async getActivityList(start: Date, end: Date): Promise<ActivityDataPoint[]> {
    const found = await platform.googleFit.getActivities({
      activities: [],
      startTime: start.getTime(),
      endTime: end.getTime(),
    });
    return (found ?? []).flatMap(readOrSkip);
  }

  async requestAuthorization() {
    return flag.read(await platform.googleFit.requestAuthorization());
  }

  async checkGrantedPermissions() {
    return flag.read(await platform.googleFit.checkPermissions());
  }

  async startActivity(kind: ActivityType) {
    return (await platform.googleFit.startActivity({ activity: kind })) ?? false;
  }

  /** Null when nothing was being recorded. */
  async stopActivity() {
    const recorded = await platform.googleFit.stopActivity();
    return recorded && ActivityDataPoint.fromJson(recorded);
  }

  revokePermissions() {
    return platform.googleFit.revokePermissions();
  }
}

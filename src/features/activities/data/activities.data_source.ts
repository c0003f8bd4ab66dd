import { StringExtension } from '@/core/extensions/string_extension';
import { register } from '@/core/injection/get_it';
import { listOf, mapOf, nested, text } from '@/models/record';
import { dioClient } from '@/network/dio_client';
import * as Utils from '@/utils/utils';
import { ActivityModel } from './activity.model';

const activitiesPath = '/rest/Mobile/Mhr/Activities';

const activities = listOf(nested(() => ActivityModel));
const moments = mapOf(text);

/** The requests about activities. Each throws when it fails. */
export class ActivitiesDataSource {
  /** From the first to the last day. `isKept` is false where an earlier answer would do harm. */
  async getGoogleFitActivities(endDate: Date, startDate: Date, username: string, { isKept = true } = {}) {
    const queryParameters = {
      username,
      startDate: Utils.formatDate(startDate),
      endDate: Utils.formatDate(endDate),
    };
    const response = await dioClient.get(activitiesPath, { queryParameters, isKept });
    return activities.read(response.dataOrFail('Error getting Google Fit activities'));
  }

  async addActivities(added: readonly ActivityModel[]) {
    const response = await dioClient.post(activitiesPath, { body: { data: JSON.stringify(added) } });
    response.dataOrFail('Error adding activities');
  }

  /**
   * When the server last received something from the phone's health stores: "activities" and "measurements". An
   * earlier answer would have everything sent again.
   */
  async getGoogleFitLastUpdate(): Promise<Partial<Record<string, Date>>> {
    const response = await dioClient.get('/rest/Mobile/Mhr/GoogleFit/LastUpdate', { isKept: false });
    const dates = moments.read(response.dataOrFail('Error getting Google Fit last update'));
    return Object.fromEntries(
      Object.entries(dates).map(([kind, date]) => [kind, StringExtension.toLocalDate(date)]),
    );
  }
}

register(ActivitiesDataSource, () => new ActivitiesDataSource());

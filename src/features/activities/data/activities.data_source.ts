import { StringExtension } from '@/core/extensions/string_extension';
import { register } from '@/core/injection/get_it';
import { mapOf, text } from '@/models/record';
import { dioClient } from '@/network/dio_client';

const moments = mapOf(text);

/** The requests about activities. Each throws when it fails. */
export class ActivitiesDataSource {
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

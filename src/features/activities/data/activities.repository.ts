import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { ActivitiesDataSource } from './activities.data_source';
import type { ActivityModel } from './activity.model';

/** Activities at the server. What fails is logged; what could not be read is null. */
export class ActivitiesRepository extends BaseRepository {
  constructor(private readonly dataSource: ActivitiesDataSource) {
    super();
  }

  getGoogleFitActivities(endDate: Date, startDate: Date, username: string, options?: { isKept: boolean }) {
    const work = () => this.dataSource.getGoogleFitActivities(endDate, startDate, username, options);
    return this.attempt('getGoogleFitActivities', work, null);
  }

  /** Whether the server has them. */
  addActivities(activities: readonly ActivityModel[]) {
    return this.succeeds('addActivities', () => this.dataSource.addActivities(activities));
  }

  /** When the server last received something from the phone's health stores, by its kind. */
  getGoogleFitLastUpdate() {
    return this.attempt('getGoogleFitLastUpdate', () => this.dataSource.getGoogleFitLastUpdate(), null);
  }
}

register(ActivitiesRepository, () => new ActivitiesRepository(getIt(ActivitiesDataSource)));

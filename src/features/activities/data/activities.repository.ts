import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { ActivitiesDataSource } from './activities.data_source';

/** Activities at the server. What fails is logged and answered with null. */
export class ActivitiesRepository extends BaseRepository {
  constructor(private readonly dataSource: ActivitiesDataSource) {
    super();
  }

  /** When the server last received something from the phone's health stores, by its kind. */
  getGoogleFitLastUpdate() {
    return this.attempt('getGoogleFitLastUpdate', () => this.dataSource.getGoogleFitLastUpdate(), null);
  }
}

register(ActivitiesRepository, () => new ActivitiesRepository(getIt(ActivitiesDataSource)));

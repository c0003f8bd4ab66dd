import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { HealthFactoryDataSource } from './health_factory.data_source';

/** What Google Fit has measured. Null is a failure. */
export class HealthFactoryRepository extends BaseRepository {
  constructor(private readonly dataSource: HealthFactoryDataSource) {
    super();
  }

  /** The end comes first. */
  getHealthData(end: Date, start: Date) {
    return this.attempt('getHealthData', () => this.dataSource.getHealthData(start, end), null);
  }

  /** The end comes first. */
  getTotalStepsInInterval(end: Date, start: Date) {
    const work = () => this.dataSource.getTotalStepsInInterval(start, end);
    return this.attempt('getTotalStepsInInterval', work, null);
  }
}

register(HealthFactoryRepository, () => new HealthFactoryRepository(getIt(HealthFactoryDataSource)));

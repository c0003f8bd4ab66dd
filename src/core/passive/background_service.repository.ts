import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import type { ServiceConfiguration } from '@/platform/background_service/background_service';
import { BackgroundServiceDataSource } from './background_service.data_source';

/** What fails is logged and answered with false. */
export class BackgroundServiceRepository extends BaseRepository {
  constructor(private readonly dataSource: BackgroundServiceDataSource) {
    super();
  }

  isRunning() {
    return this.attempt('isRunning', () => this.dataSource.isRunning(), false);
  }

  checkBackGroundPermissions() {
    const work = () => this.dataSource.checkBackGroundPermissions();
    return this.attempt('checkBackGroundPermissions', work, false);
  }

  requestBackGroundPermissions() {
    const work = () => this.dataSource.requestBackGroundPermissions();
    return this.attempt('requestBackGroundPermissions', work, false);
  }

  initializePassiveMode(configuration: ServiceConfiguration) {
    return this.succeeds('initializePassiveMode', () => this.dataSource.configure(configuration));
  }

  startPassiveMode() {
    return this.attempt('startPassiveMode', () => this.dataSource.start(), false);
  }

  stopPassiveMode() {
    return this.succeeds('stopPassiveMode', async () => this.dataSource.requestStop());
  }
}

register(
  BackgroundServiceRepository,
  () => new BackgroundServiceRepository(getIt(BackgroundServiceDataSource)),
);

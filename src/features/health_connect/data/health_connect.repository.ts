import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { HealthConnectDataSource } from './health_connect.data_source';

/** What the phone's Health Connect holds, and the right to read it. */
export class HealthConnectRepository extends BaseRepository {
  constructor(private readonly dataSource: HealthConnectDataSource) {
    super();
  }

  /** Null where there is none. */
  checkHealthConnectAvailability() {
    const work = () => this.dataSource.checkHealthConnectAvailability();
    return this.attempt('checkHealthConnectAvailability', work, false);
  }

  /** Asks the person. */
  requestHealthConnectPermissions() {
    const work = () => this.dataSource.requestHealthConnectPermissions();
    return this.attempt('requestHealthConnectPermissions', work, false);
  }

  checkGrantedPermissions() {
    const work = () => this.dataSource.checkGrantedPermissions();
    return this.attempt('checkGrantedPermissions', work, false);
  }

  /** Null when it cannot be read. */
  getDataFromHealthConnect(start: Date, end: Date) {
    const work = () => this.dataSource.getDataFromHealthConnect(start, end);
    return this.attempt('getDataFromHealthConnect', work, null);
  }

  revokeAllPermissions() {
    return this.attempt('revokeAllPermissions', () => this.dataSource.revokeAllPermissions(), false);
  }
}

register(HealthConnectRepository, () => new HealthConnectRepository(getIt(HealthConnectDataSource)));

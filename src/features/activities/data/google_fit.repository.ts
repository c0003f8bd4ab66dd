import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import type { ActivityType } from './activity_type.enum';
import { GoogleFitDataSource } from './google_fit.data_source';

/** The phone's Google Fit. What fails is logged and answered with false; what could not be read is null. */
export class GoogleFitRepository extends BaseRepository {
  constructor(private readonly dataSource: GoogleFitDataSource) {
    super();
  }

  /** Whether the phone has it. */
  isAvailable() {
    return this.attempt('isAvailable', () => this.dataSource.isAvailable(), false);
  }

  /** Asks the person unless they have agreed already. */
  requestAuthorization() {
    return this.attempt('requestAuthorization', () => this.dataSource.requestAuthorization(), false);
  }

  checkPermissions() {
    return this.attempt('checkPermissions', () => this.dataSource.checkPermissions(), false);
  }

  revokeAllPermissions() {
    return this.attempt('revokeAllPermissions', () => this.dataSource.revokeAllPermissions(), false);
  }

  /** What ended between the two moments. */
  getActivityList(end: Date, start: Date) {
    return this.attempt('getActivityList', () => this.dataSource.getActivityList(start, end), null);
  }

  /** Has the phone record an activity from now on. Whether it does. */
  startActivity(kind: ActivityType) {
    return this.attempt('startActivity', () => this.dataSource.startActivity(kind), false);
  }

  /** What was recorded; null when there is nothing, too. */
  stopActivity() {
    return this.attempt('stopActivity', () => this.dataSource.stopActivity(), null);
  }
}

register(GoogleFitRepository, () => new GoogleFitRepository(getIt(GoogleFitDataSource)));

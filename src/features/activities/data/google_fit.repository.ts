import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { GoogleFitDataSource } from './google_fit.data_source';

/** The phone's Google Fit. What fails is logged and answered with false. */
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
}

register(GoogleFitRepository, () => new GoogleFitRepository(getIt(GoogleFitDataSource)));

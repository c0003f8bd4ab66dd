import { register } from '@/core/injection/get_it';
import { platform } from '@/platform/platform';
import { ActivityFactory } from './activity_factory';
import type { ActivityType } from './activity_type.enum';

/** The phone's Google Fit, and the right to read it. Each call throws when it fails. */
export class GoogleFitDataSource {
  private readonly factory = new ActivityFactory();

  isAvailable = () => platform.googleFit.isAvailable();
  /** Asks the person unless they have agreed already. */
  requestAuthorization = () => this.factory.requestAuthorization();
  checkPermissions = () => this.factory.checkGrantedPermissions();
  revokeAllPermissions = () => this.factory.revokePermissions();

  getActivityList = (start: Date, end: Date) => this.factory.getActivityList(start, end);
  startActivity = (kind: ActivityType) => this.factory.startActivity(kind);
  stopActivity = () => this.factory.stopActivity();
}

register(GoogleFitDataSource, () => new GoogleFitDataSource());

import { register } from '@/core/injection/get_it';
import { flag } from '@/models/record';
import { platform } from '@/platform/platform';

/** The right to read Google Fit. Each call throws when it fails. */
export class GoogleFitDataSource {
  isAvailable = () => platform.googleFit.isAvailable();
  /** Asks the person unless they have agreed already. */
  requestAuthorization = async () => flag.read(await platform.googleFit.requestAuthorization());
  checkPermissions = async () => flag.read(await platform.googleFit.checkPermissions());
  revokeAllPermissions = () => platform.googleFit.revokePermissions();
}

register(GoogleFitDataSource, () => new GoogleFitDataSource());

import { register } from '@/core/injection/get_it';
import { platform } from '@/platform/platform';

export class GeolocationDataSource {
  isLocationServiceEnabled() {
    return platform.location.isServiceEnabled();
  }
}

register(GeolocationDataSource, () => new GeolocationDataSource());

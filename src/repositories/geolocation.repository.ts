import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { GeolocationDataSource } from './geolocation.data_source';

export class GeolocationRepository extends BaseRepository {
  constructor(private readonly dataSource: GeolocationDataSource) {
    super();
  }

  /** The phone's location switch. */
  isLocationServiceEnabled() {
    const work = () => this.dataSource.isLocationServiceEnabled();
    return this.attempt('isLocationServiceEnabled', work, false);
  }
}

register(GeolocationRepository, () => new GeolocationRepository(getIt(GeolocationDataSource)));

import { getIt, register } from '@/core/injection/get_it';
import type { GeofenceModel, LatLngModel } from '@/models/geofence.model';
import { BaseRepository } from '@/network/base_repository';
import { GeolocationDataSource } from './geolocation.data_source';

/** Where people are, and the areas that carers have drawn for them. */
export class GeolocationRepository extends BaseRepository {
  constructor(private readonly dataSource: GeolocationDataSource) {
    super();
  }

  /** The phone's location switch. */
  isLocationServiceEnabled() {
    const work = () => this.dataSource.isLocationServiceEnabled();
    return this.attempt('isLocationServiceEnabled', work, false);
  }

  getUserLocation(username: string) {
    return this.attempt('getUserLocation', () => this.dataSource.getUserGeoLocation(username), null);
  }

  getAddressFromCoordinates(point: LatLngModel) {
    const work = () => this.dataSource.getAddressFromCoordinates(point);
    return this.attempt('getAddressFromCoordinates', work, null);
  }

  getGeoFences(username: string) {
    return this.attempt('getGeoFences', () => this.dataSource.getGeoFences(username), null);
  }

  sendGeoFences(fence: GeofenceModel, idEntity: number) {
    return this.attempt('sendGeoFences', () => this.dataSource.sendGeoFences(fence, idEntity), null);
  }

  deleteGeoFences(idGeofence: number, idEntity: number) {
    return this.dataSource.deleteGeoFences(idGeofence, idEntity);
  }
}

register(GeolocationRepository, () => new GeolocationRepository(getIt(GeolocationDataSource)));

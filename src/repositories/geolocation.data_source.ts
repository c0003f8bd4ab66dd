import { register } from '@/core/injection/get_it';
import { GeofenceModel, type LatLngModel } from '@/models/geofence.model';
import { listOf, nested } from '@/models/record';
import { AddressModel, UserGeolocationModel } from '@/models/user_geolocation.model';
import { dioClient } from '@/network/dio_client';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/logging';

const geofences = listOf(nested(() => GeofenceModel));

/** Asks the server and the phone about places. Each request but the deletion throws when it fails. */
export class GeolocationDataSource {
  isLocationServiceEnabled() {
    return platform.location.isServiceEnabled();
  }

  async getUserGeoLocation(username: string) {
    // An earlier answer would show the patient where they no longer are.
    const options = { queryParameters: { username }, isKept: false };
    const response = await dioClient.get('/rest/Mobile/Location/Last', options);
    return UserGeolocationModel.fromJson(response.dataOrFail('Error getting user geolocation'));
  }

  /** Null on a phone that knows no addresses at all. */
  async getAddressFromCoordinates({ lat, lng }: LatLngModel) {
    const { location } = platform;
    if (!location.findAddress) return null;
    const found = await location.findAddress({ latitude: lat, longitude: lng });
    if (!found) throw new Error('Error getting user address');
    return new AddressModel(found);
  }

  async getGeoFences(username: string) {
    const options = { queryParameters: { username }, isKept: false };
    const response = await dioClient.get('/rest/Mobile/Location/Geofences', options);
    return geofences.read(response.dataOrFail('Error getting getGeoFences'));
  }

  /** Answers the fence as the server has stored it. */
  async sendGeoFences(fence: GeofenceModel, idEntity: number) {
    const response = await dioClient.post(`/rest/Mobile/Location/Geofence/${idEntity}`, {
      body: fence.toJson(),
    });
    if (!response.isSuccess) {
      void Utils.logError(`Error details: ${response.statusCode} - ${JSON.stringify(response.data)}`);
    }
    return GeofenceModel.fromJson(response.dataOrFail('Error posting geofences'));
  }

  /** Whether the server has said that it is deleted now. */
  async deleteGeoFences(idGeofence: number, idEntity: number): Promise<boolean> {
    const path = `/rest/Mobile/Location/Geofence/${idEntity}`;
    try {
      const { statusCode } = await dioClient.delete(path, { queryParameters: { idGeofence } });
      return statusCode === 200;
    } catch (error) {
      Utils.logFailure(error);
      return false;
    }
  }
}

register(GeolocationDataSource, () => new GeolocationDataSource());

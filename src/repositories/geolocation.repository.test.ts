import { expect, test } from 'vitest';
import { getIt } from '@/core/injection/get_it';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { CircleFenceModel, GeofenceModel, LatLngModel } from '@/models/geofence.model';
import { GeolocationRepository } from './geolocation.repository';

const anna = 1001;
const demo = await demoPlatform();
const repository = getIt(GeolocationRepository);

test('a circle is stored in the platform’s own writing, and is itself again when it is read', async () => {
  const phone = await signedInPhoneAt(demo, 'marco');
  const bodies: unknown[] = [];
  const { http } = phone;
  phone.http = {
    send(request) {
      bodies.push(request.body);
      return http.send(request);
    },
  };
  const center = new LatLngModel({ lat: 38.7, lng: -9 });
  const fence = new CircleFenceModel({ center, radius: 100 });
  const circle = new GeofenceModel({ name: 'Café & garden', isCircular: true, fence });
  const stored = await repository.sendGeoFences(circle, anna);
  expect(bodies).toEqual([expect.stringMatching(/^idGeofence&name=Caf%C3%A9\+%26\+garden&isCircular=true&/)]);
  expect(demo.received.at(-1)?.fields.fence).toBe('{"center":{"lat":38.7,"lng":-9.0},"radius":100.0}');
  expect(stored?.copyWith({ idGeofence: null })).toEqual(circle);
  expect((await repository.getGeoFences('anna'))?.at(-1)).toEqual(stored);
  expect(await repository.deleteGeoFences(stored!.idGeofence!, anna)).toBe(true);
  expect(await repository.deleteGeoFences(stored!.idGeofence!, anna)).toBe(false);
});

test.each([
  ['38.7223,-9.1393', { latitude: 38.7223, longitude: -9.1393 }, { lat: 38.7223, lng: -9.1393 }],
  ['95,190', { latitude: 95, longitude: 190 }, { lat: 90, lng: -170 }],
  [null, { latitude: null, longitude: null }, null],
  ['38.7223', null, null],
  ['38.7223,', null, null],
  ['here,there', null, null],
])('the location %j is read as %j', async (location, expected, point) => {
  await signedInPhoneAt(demo, 'marco');
  demo.faults.add({ path: '*/Location/Last', status: 200, body: { location } });
  const found = await repository.getUserLocation('anna');
  if (!expected) return expect(found).toBeNull();
  expect(found).toMatchObject(expected);
  expect(found!.toLatLng()).toEqual(point && new LatLngModel(point));
});

test('without a network nobody is shown where they were a while ago', async () => {
  const phone = await signedInPhoneAt(demo, 'marco');
  expect(await repository.getUserLocation('anna')).not.toBeNull();
  phone.setNetwork('none');
  expect(await repository.getUserLocation('anna')).toBeNull();
});

test('a shape that is not what it says makes the list unreadable instead of wrong', async () => {
  await signedInPhoneAt(demo, 'marco');
  const fence = '{"center":{"lat":38.7,"lng":-9.1},"radius":100.0}';
  const body = [{ idGeofence: 1, name: 'Home', isCircular: 'true', fence }];
  demo.faults.add({ path: '*/Location/Geofences', status: 200, body });
  expect(await repository.getGeoFences('anna')).toBeNull();
});

import { expect, test } from 'vitest';
import { showDialog } from '@/core/testing/show_dialog';
import { LatLngModel } from '@/models/geofence.model';
import { MapTilesModel, type MapType } from '../domain/map_type';
import { MapView } from './map_view';

const center = new LatLngModel({ lat: 38.7223, lng: -9.1393 });
const tiles = new MapTilesModel({ normal: 'data:image/png,{z}/{x}/{y}' });

test.each<[MapType, MapTilesModel | null, RegExp | null]>([
  ['normal', tiles, /^data:image\/png,15\/1555\d\/125\d\d$/],
  ['satellite', tiles, null],
  ['normal', null, null],
])('a %s map asks for pictures only where the operator has said: %j', async (type, tiles, expected) => {
  await showDialog(
    <MapView center={center} zoom={14.5} type={type} tiles={tiles}>
      {null}
    </MapView>,
  );
  const top = '[data-testid=route]:not([inert])';
  await expect.poll(() => document.querySelectorAll(`${top} .leaflet-tile`).length).toBeGreaterThan(3);
  const addresses = [...document.querySelectorAll<HTMLImageElement>(`${top} img`)].map(({ src }) => src);
  expect(addresses.length > 0).toBe(expected !== null);
  for (const address of addresses) expect(address).toMatch(expected!);
});

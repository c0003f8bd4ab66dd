import { expect, test } from 'vitest';
import { LatLngModel } from '@/models/geofence.model';
import { hasCrossingLines } from './crossing_lines';

const [a, b, c, d] = [
  [0, 0],
  [0, 1],
  [1, 1],
  [1, 0],
] as const;

test.each([
  ['a square', [a, b, c, d], false],
  ['its corners in a wrong order', [a, c, b, d], true],
  ['a triangle', [a, c, b], false],
  ['a side that only touches another one', [a, b, c, [0, 0.5]], false],
  ['two points', [a, c], false],
])('%s: %j crosses itself: %s', (_, corners, expected) => {
  expect(hasCrossingLines(corners.map(([lat, lng]) => new LatLngModel({ lat, lng })))).toBe(expected);
});

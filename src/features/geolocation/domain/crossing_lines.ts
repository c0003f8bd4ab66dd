import type { LatLngModel } from '@/models/geofence.model';

/** On which side of the line from `o` to `p` the point lies; 0 on the line itself. */
const side = (o: LatLngModel, p: LatLngModel, q: LatLngModel) =>
  (p.lat - o.lat) * (q.lng - o.lng) - (p.lng - o.lng) * (q.lat - o.lat);

type Line = readonly [LatLngModel, LatLngModel];

/** Lines that only touch do not cross. */
const linesIntersect = ([a1, a2]: Line, [b1, b2]: Line) =>
  side(a1, b1, b2) * side(a2, b1, b2) < 0 && side(b1, a1, a2) * side(b2, a1, a2) < 0;

/** Whether two sides of the closed polygon cross each other. */
export function hasCrossingLines(corners: readonly LatLngModel[]): boolean {
  const sides = corners.map((corner, index): Line => [corner, corners[(index + 1) % corners.length]!]);
  return sides.some((one, index) => sides.slice(0, index).some((other) => linesIntersect(one, other)));
}

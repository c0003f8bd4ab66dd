/** An area that carers have drawn for a patient. */
export interface Area {
  idGeofence: number;
  username: string;
  name: string;
  isCircular: boolean;
  /** The shape as the application has written it. */
  fence: string;
}

/** Where patients were last, and their areas. */
export class Whereabouts {
  readonly places = new Map<string, { location: string; date: string }>();
  readonly areas: Area[] = [];
  private lastId = 800;

  move(username: string, latitude: number, longitude: number, at = new Date()) {
    this.places.set(username, { location: `${latitude},${longitude}`, date: at.toISOString() });
  }

  store(area: Omit<Area, 'idGeofence'>): Area {
    this.lastId += 1;
    const stored = { ...area, idGeofence: this.lastId };
    this.areas.push(stored);
    return stored;
  }
}

export function seedWhereabouts(whereabouts: Whereabouts, today: Date) {
  whereabouts.move('anna', 38.7223, -9.1393, today);
  whereabouts.store({
    username: 'anna',
    name: 'Around home',
    isCircular: true,
    fence: '{"center":{"lat":38.7223,"lng":-9.1393},"radius":300.0}',
  });
  const corners = [
    [38.7262, -9.1415],
    [38.7285, -9.1372],
    [38.7258, -9.1345],
  ];
  whereabouts.store({
    username: 'anna',
    name: 'The park',
    isCircular: false,
    fence: JSON.stringify(corners.map(([lat, lng]) => ({ lat, lng }))),
  });
}

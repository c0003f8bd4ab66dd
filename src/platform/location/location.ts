export interface Position {
  latitude: number;
  longitude: number;
  accuracy: number;
  time: Date;
}

/** What the phone's maps know about a point. */
export interface StreetAddress {
  name?: string;
  street?: string;
  country?: string;
  postalCode?: string;
  administrativeArea?: string;
  subAdministrativeArea?: string;
  locality?: string;
  subLocality?: string;
  thoroughfare?: string;
  subThoroughfare?: string;
}

export interface Location {
  /** The phone's location switch, whatever this application is allowed. */
  isServiceEnabled(): Promise<boolean>;
  getPosition(): Promise<Position>;
  /** Null when nothing is known about the point. Missing where the phone has no maps of its own to ask. */
  findAddress?(point: Pick<Position, 'latitude' | 'longitude'>): Promise<StreetAddress | null>;
}

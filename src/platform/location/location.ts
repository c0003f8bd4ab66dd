export interface Position {
  latitude: number;
  longitude: number;
  accuracy: number;
  time: Date;
}

export interface Location {
  /** The phone's location switch, whatever this application is allowed. */
  isServiceEnabled(): Promise<boolean>;
  getPosition(): Promise<Position>;
}

export interface EcgPoint {
  /** Seconds since the start of the recording. */
  readonly x: number;
  /** Millivolts. */
  readonly y: number;
}

/** What one lead of an ECG recorder has recorded, in the order of time. */
export interface EcgWaveModel {
  /** "I" where there is only one. */
  readonly lead: string;
  readonly points: EcgPoint[];
}

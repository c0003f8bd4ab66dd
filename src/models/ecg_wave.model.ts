export interface EcgPoint {
  /** Seconds since the start of the recording. */
  readonly x: number;
  /** Millivolts. */
  readonly y: number;
  /** What came between this point and the one before it was lost on the way. */
  readonly isAfterGap?: true;
  /** No finger was on the recorder: this is not the heart's signal. */
  readonly isLeadOff?: true;
}

/** What one lead of an ECG recorder has recorded, in the order of time. */
export interface EcgWaveModel {
  /** "I" where there is only one. */
  readonly lead: string;
  readonly points: EcgPoint[];
}

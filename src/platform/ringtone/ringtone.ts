export interface Ringtone {
  /** Where the phone keeps its ringtone; null when it doesn't say. */
  getUri(): Promise<string | null>;
  play(): Promise<void>;
  /** Silences it, whichever context of the application started it. */
  stop(): Promise<void>;
}

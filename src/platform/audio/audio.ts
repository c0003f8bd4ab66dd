/** A recording that goes on until it is ended in one of two ways. */
export interface Recording {
  /** What was said, as an m4a file that every phone can play. */
  stop(): Promise<Blob>;
  /** Forgets it. */
  cancel(): Promise<void>;
}

export interface PlaybackEvents {
  onProgress(positionMs: number, durationMs: number): void;
  onEnd(): void;
}

/** The phone as a dictaphone. */
export interface Audio {
  /** Throws without a microphone, or when it may not be used. */
  record(): Promise<Recording>;
  /** Begins to play; answers the function that stops it. Throws when the file can't be played. */
  play(sound: Blob, events: PlaybackEvents): Promise<() => void>;
}

export interface Range {
  min: number;
  max: number;
}

/** What can be changed while the camera runs. */
export interface CameraSettings {
  /** How many times the picture is enlarged. */
  zoom: number;
  /** Lighter or darker than the camera finds right, which is 0. */
  exposure: number;
  hasLight: boolean;
}

/** A camera that is on, until somebody closes it. */
export interface LiveCamera {
  /** What it sees, to be shown. */
  readonly picture: MediaStream;
  /** Both ends are the same where the camera can't change it. */
  readonly zoom: Range;
  readonly exposure: Range;
  /** Whether it has a lamp. */
  readonly canLight: boolean;
  change(settings: Partial<CameraSettings>): Promise<void>;
  /** What it sees at this moment, as a picture to look for something in. */
  takeFrame(): Promise<Blob>;
  close(): void;
}

/** The camera on the back of the phone, for live pictures. Photographs come from `Files`. */
export interface Camera {
  /** Throws without a camera, or when it may not be used. */
  open(): Promise<LiveCamera>;
}

import { oneOf, optional, real, record } from '@/models/record';

export enum FlashMode {
  off = 'off',
  /** Lit as long as the camera is on. */
  torch = 'torch',
}

/** How the camera is set, and within which limits. What can't be changed has the same limit on both sides. */
export class CameraConfigModel extends record({
  minZoom: real,
  maxZoom: real,
  currentZoom: real,
  minExposureOffset: real,
  maxExposureOffset: real,
  currentExposureOffset: real,
  /** Null for a camera without a lamp. */
  flashMode: optional(oneOf(FlashMode)),
}) {}

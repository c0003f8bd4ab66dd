export type BiometricKind = 'face' | 'fingerprint' | 'iris' | 'strong' | 'weak';

export interface Biometrics {
  /** The phone can check its user at all, if only by its own screen lock. */
  isSupported(): Promise<boolean>;
  /** What is set up on this phone. */
  getAvailableKinds(): Promise<BiometricKind[]>;
  /** True when the person was recognised, false when not or when they gave up. */
  authenticate(reason: string): Promise<boolean>;
}

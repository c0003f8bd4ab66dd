export type Permission =
  | 'bluetooth'
  | 'location'
  /** Also while the application is not on screen. */
  | 'locationAlways'
  /** The phone doesn't end the application to save power. */
  | 'ignoreBatteryOptimizations'
  | 'camera'
  | 'microphone'
  | 'notifications'
  | 'storage';
export type PermissionStatus = 'granted' | 'denied' | 'permanentlyDenied';

export interface Permissions {
  check(permission: Permission): Promise<PermissionStatus>;
  /** Asks the person, unless they have decided for good. */
  request(permission: Permission): Promise<PermissionStatus>;
  /**
   * Opens the phone's settings: for Bluetooth, location and what this application may do. False where the person
   * has to find them alone.
   */
  openSettings(): Promise<boolean>;
}

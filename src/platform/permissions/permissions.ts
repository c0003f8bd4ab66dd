export type Permission = 'bluetooth' | 'location' | 'camera' | 'microphone' | 'notifications' | 'storage';
export type PermissionStatus = 'granted' | 'denied' | 'permanentlyDenied';

export interface Permissions {
  check(permission: Permission): Promise<PermissionStatus>;
  /** Asks the person, unless they have decided for good. */
  request(permission: Permission): Promise<PermissionStatus>;
  /** Opens the phone's settings of this application, where there are any. */
  openSettings(): Promise<boolean>;
}

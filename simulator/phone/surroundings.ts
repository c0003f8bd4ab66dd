import type { BiometricKind } from '@/platform/biometrics/biometrics';
import type { NetworkKind } from '@/platform/connectivity/connectivity';
import type { Food } from '@/platform/food_labelers/food_labelers';
import type { LifecycleState } from '@/platform/lifecycle/lifecycle';
import type { Permission, PermissionStatus } from '@/platform/permissions/permissions';

/** What the phone answers when the application asks to recognise its user. */
export type BiometricAnswer = 'ask' | 'recognise' | 'refuse';

/** "ask": the application has not asked yet, so the phone shows its dialog at the first request. */
export type PermissionSetting = PermissionStatus | 'ask';

/** Everything around the application that it can look up or follow. The phone keeps it. */
export interface Surroundings {
  network: NetworkKind;
  lifecycle: LifecycleState;
  isBluetoothOn: boolean;
  isLocationOn: boolean;
  position: { latitude: number; longitude: number; accuracy: number };
  /** What the phone's maps answer for every point; nothing while it is empty. */
  street: string;
  battery: { level: number; isCharging: boolean };
  biometrics: { kinds: BiometricKind[]; hasScreenLock: boolean; answer: BiometricAnswer };
  permissions: Record<Permission, PermissionSetting>;
  /** The phone's address for push messages. */
  pushToken: string;
  isPushServiceInReach: boolean;
  /** What the phone recognises in what its camera sees. */
  foodsInSight: readonly Food[];
  ringtoneUri: string | null;
  flavor: string;
  /** Null stands for the version of this build. */
  version: string | null;
  androidRelease: string;
  languages: readonly string[];
}

export const newPushToken = (name: string) => `push-token-of-${name}-${crypto.randomUUID()}`;

export const newPhone = (name: string): Surroundings => ({
  network: 'wifi',
  lifecycle: 'resumed',
  isBluetoothOn: true,
  isLocationOn: true,
  position: { latitude: 38.7223, longitude: -9.1393, accuracy: 12 },
  street: '',
  battery: { level: 80, isCharging: false },
  biometrics: { kinds: ['strong', 'weak'], hasScreenLock: true, answer: 'ask' },
  permissions: {
    bluetooth: 'granted',
    location: 'granted',
    locationAlways: 'granted',
    ignoreBatteryOptimizations: 'granted',
    camera: 'granted',
    microphone: 'granted',
    notifications: 'granted',
    storage: 'granted',
  },
  pushToken: newPushToken(name),
  isPushServiceInReach: true,
  foodsInSight: [],
  ringtoneUri: 'content://settings/system/ringtone',
  flavor: 'qa',
  version: null,
  androidRelease: '14',
  languages: ['en-US'],
});

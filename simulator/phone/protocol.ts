import type { ServiceConfiguration } from '@/platform/background_service/background_service';
import type {
  Characteristic,
  GattService,
  PeripheralHandle,
  Sighting,
} from '@/platform/bluetooth/bluetooth_central';
import type { Intent } from '@/platform/links/links';
import type {
  LocalNotification,
  NotificationChannel,
  NotificationTap,
  StandingNotification,
} from '@/platform/notifications/local_notifications';
import type { Permission, PermissionStatus } from '@/platform/permissions/permissions';
import type { PushMessage } from '@/platform/push/push_messaging';
import type { Surroundings } from './surroundings';

export type PassedOn = 'googleFit' | 'healthConnect' | 'watch';

/** "lit": its lamp is on as well. */
export type CameraState = 'off' | 'on' | 'lit';

/** What the application can ask of the phone. Every call is answered. */
export interface PhoneServices {
  setDepth(depth: number): void;

  recognisePerson(reason: string): Promise<boolean>;
  requestPermission(permission: Permission): Promise<PermissionStatus>;
  openSettings(): void;

  createChannel(channel: NotificationChannel): void;
  showNotification(notification: LocalNotification): void;
  standingNotifications(): (StandingNotification & { number: number })[];
  removeNotifications(numbers: number[]): void;
  playRingtone(): void;
  stopRingtone(): void;
  /** Nothing that is sent to the old one arrives any more. */
  renewPushToken(): void;
  /** The short-lived context of a push message has handled it and can go. */
  finishBackgroundEvent(): void;

  configureService(configuration: ServiceConfiguration): void;
  startService(): void;
  /** The background service has ended. */
  endService(): void;

  /** What lies before the camera; null when nobody has put anything there. */
  takePicture(): File | null;
  setCamera(state: CameraState): void;

  /** Null lets the phone's owner turn it. */
  lockOrientation(orientation: 'portrait' | 'landscape' | null): void;
  closeApplication(): void;
  setKeptOn(isKeptOn: boolean): void;
  openUrl(url: string): boolean;
  logEvent(name: string, parameters: Record<string, string | number>): void;

  /** A call of the health stores or of the watch, which the phone answers as it comes. */
  useFacility(facility: PassedOn, call: string, ...values: unknown[]): Promise<unknown>;

  startScan(remoteIds?: string[]): void;
  stopScan(): void;
  connectedDevices(): PeripheralHandle[];
  connect(remoteId: string, timeoutMs: number): Promise<void>;
  disconnect(remoteId: string): void;
  discoverServices(remoteId: string): Promise<GattService[]>;
  read(remoteId: string, at: Characteristic): Promise<Uint8Array>;
  write(remoteId: string, at: Characteristic, bytes: Uint8Array, withResponse: boolean): Promise<void>;
  /** The values follow as `value` events that carry the subscription's number. */
  subscribe(remoteId: string, at: Characteristic, subscription: number): Promise<void>;
  unsubscribe(subscription: number): Promise<void>;
}

/** What the phone's password store has for the sign-in form. */
export interface Credentials {
  username: string;
  password: string;
}

/** What the phone tells the application. */
export interface PhoneEvents {
  back: null;
  push: PushMessage;
  openedPush: PushMessage;
  notificationTap: NotificationTap;
  link: string;
  intent: Intent;
  files: File[];
  credentials: Credentials;
  sightings: Sighting[];
  linkLost: { remoteId: string };
  value: { subscription: number; bytes: Uint8Array };
}

/** What started the application, if something did. */
export interface Launch {
  push: PushMessage | null;
  notificationTap: NotificationTap | null;
  link: string | null;
  intent: Intent | null;
  files: File[];
  credentials: Credentials | null;
}

/**
 * Several contexts of one application can be connected to its phone: the application itself, its background
 * service, and the short-lived one that handles a push message while the application is not in front.
 */
export type PhoneContext = 'application' | 'passive' | 'push';

/** The application's page sends it to the page above it. */
export interface Hello {
  simulatedPhone: 'hello';
  context: PhoneContext;
  /** Which push message, or notification that was swiped away, the context is there for. */
  backgroundEvent?: number;
}

/** The answer comes with the port over which everything else goes. */
export interface Welcome {
  simulatedPhone: 'welcome';
  surroundings: Surroundings;
  launch: Launch;
  /** The application's data were deleted: what its page still stores has to go before it starts. */
  isEmptied: boolean;
}

export interface FromApplication {
  call: number;
  name: keyof PhoneServices;
  values: unknown[];
}

export type FromPhone =
  | { answerTo: number; value: unknown }
  | { answerTo: number; error: string }
  | { surroundings: Surroundings }
  | { [Name in keyof PhoneEvents]: { event: Name; value: PhoneEvents[Name] } }[keyof PhoneEvents];

import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { getIt } from '@/core/injection/get_it';
import { rememberPerson } from '@/core/session/remember_person';
import { sessionManager } from '@/core/session/session_manager';
import type { LocalNotification } from '@/platform/notifications/local_notifications';
import { platform } from '@/platform/platform';
import { GeolocationRepository } from '@/repositories/geolocation.repository';
import { AppColors } from '@/resources/app_colors';
import * as Utils from '@/utils/logging';
import { BackgroundServiceRepository } from './background_service.repository';
import { isCollectionTime } from './collection_hours';

/** The notification that stands while the background service runs. */
export const passiveModeNotificationId = 888;
/** It says why the service has ended. */
export const passiveModeEndId = passiveModeNotificationId + 1;
/** It says that the server has refused a measurement. */
export const passiveModeRefusedId = passiveModeNotificationId + 2;
const channel = 'Kelvora_Passive_Mode';

export const passiveModeNotification: LocalNotification = {
  id: passiveModeNotificationId,
  title: 'Kelvora Background Service',
  body: '',
  color: AppColors.iconNotificationBackground.css,
  channelId: channel,
  channelName: channel,
  importance: 'minimal',
  hasSound: true,
  isOngoing: true,
  payload: '',
};

/**
 * Whether the person has started passive mode on this phone, or has refused to; unset while nobody has asked them. The
 * server knows only that they use it, maybe on another phone.
 */
const choiceHereKey = 'passiveModeOnThisPhoneKey';

/** What keeps passive mode from starting. */
export type PassiveModeProblem = 'connectivityDenied' | 'bluetoothDenied' | 'locationDenied' | 'notStarted';

const repository = () => getIt(BackgroundServiceRepository);

/** What the application needs of the service that measures while it is not on screen. */
export const PassiveModeHelper = {
  /** At the application's start. */
  async initialize() {
    const { notifications, preferences } = platform;
    await notifications.createChannel({ id: channel, name: channel, description: '', importance: 'high' });
    const isWanted = preferences.get<boolean>('passiveModeKey') && preferences.get<boolean>(choiceHereKey);
    await PassiveModeHelper.configure(isWanted ?? false);
    // A forced logout can be that of another window, and somebody else's service may run by now: it looks itself.
    sessionManager.onLogOut(({ isForced }) => (isForced ? undefined : PassiveModeHelper.stop()));
  },

  configure: (startsOnBoot: boolean) =>
    repository().initializePassiveMode({ startsOnBoot, notification: passiveModeNotification }),

  get isRunning() {
    return repository().isRunning();
  },

  /** Whether the service runs here and goes on: it takes some seconds to end once it is no longer wanted. */
  async isOn(): Promise<boolean> {
    return (await sessionManager.passiveModeActive()) && (await PassiveModeHelper.isRunning);
  },

  /** Whether the service reads the devices now, so that no screen has to. It never does so for a carer's patients. */
  async isMeasuring(): Promise<boolean> {
    return sessionManager.hasProfile(['USR']) && isCollectionTime() && PassiveModeHelper.isOn();
  },

  /** Asks for the permissions, and looks whether everything else is there. Answers the first that is missing. */
  async requestPassiveModePermission({ onlyCheck = false } = {}): Promise<PassiveModeProblem | null> {
    if (!connectivityManager.hasConnectivity) return 'connectivityDenied';
    const areGranted = onlyCheck
      ? await repository().checkBackGroundPermissions()
      : await repository().requestBackGroundPermissions();
    const { isSupported, adapterState } = platform.bluetooth;
    if (!areGranted || !isSupported || adapterState.value !== 'on') return 'bluetoothDenied';
    return (await getIt(GeolocationRepository).isLocationServiceEnabled()) ? null : 'locationDenied';
  },

  /** Starts the service if nothing is missing. */
  async setPassiveMode(): Promise<PassiveModeProblem | null> {
    const person = rememberPerson();
    const missing = await PassiveModeHelper.requestPassiveModePermission();
    if (missing) return missing;
    return person.isSignedIn() ? PassiveModeHelper.start() : 'notStarted';
  },

  /** For whoever has made sure that nothing is missing. */
  async start(): Promise<PassiveModeProblem | null> {
    // The service looks first whether it is wanted.
    await sessionManager.setPassiveMode(true);
    await PassiveModeHelper.configure(true);
    if (await repository().startPassiveMode()) {
      await platform.preferences.set(choiceHereKey, true);
      return null;
    }
    await PassiveModeHelper.configure(false);
    return 'notStarted';
  },

  /** Nothing is read here any more, whether or not the server can hear that. */
  async stop() {
    // First, so that the service of another window doesn't take over.
    await sessionManager.setPassiveMode(false).catch(Utils.logFailure);
    await repository().stopPassiveMode();
  },

  /** The person has signed in again, or the service has started: why it ended is of no interest any more. */
  takeBackEnd: () => platform.notifications.removeWhere(({ id }) => id === passiveModeEndId),

  /** The person has come to see what was refused, or it has been sent after all. */
  takeBackRefused: () => platform.notifications.removeWhere(({ id }) => id === passiveModeRefusedId),

  get isRefusedHere() {
    return platform.preferences.get<boolean>(choiceHereKey) === false;
  },

  /** The phone doesn't start it any more, and nobody is asked again before the next sign-in. */
  async refuseHere() {
    await platform.preferences.set(choiceHereKey, false);
    await PassiveModeHelper.configure(false);
  },
};

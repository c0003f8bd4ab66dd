import { ConfigHolder } from './core/configuration/config_holder';
import { connectivityManager } from './core/connectivity/connectivity_manager';
import { DatabaseHelper } from './core/data/database_helper';
import { installErrorHooks } from './core/errors/error_hooks';
import { startLifecycleListener } from './core/listeners/lifecycle.listener';
import { startLinkListener } from './core/listeners/link.listener';
import { startSharedFilesListener } from './core/listeners/shared_files.listener';
import { supportedLanguages } from './core/localization/supported_languages';
import { translator } from './core/localization/translator';
import { PassiveModeHelper } from './core/passive/passive_mode_helper';
import { initNotificationChannels } from './core/push/notification_channels';
import { isPassingSessionLeft } from './core/session/passing_session';
import { SessionState, sessionManager } from './core/session/session_manager';
import { platform } from './platform/platform';
import type { PushMessage } from './platform/push/push_messaging';
import { notificationsRepository } from './repositories/notifications.repository';
import * as Utils from './utils/utils';

/**
 * Everything that a screen may touch at once, in the order in which one part needs the other. What isn't awaited
 * finishes on its own. Of the rest, only the configuration may fail without stopping the start.
 */
export async function initializeApp() {
  inBackground(platform.screen.lockPortrait());
  // The texts load while the configuration is fetched; the splash screen waits for them.
  inBackground(initTranslator().then(initNotificationChannels));
  await ConfigHolder.initialize();
  connectivityManager.init();
  await sessionManager.init();
  sessionManager.followOtherWindows();
  sessionManager.onLogOut(endActivityInProgress);
  if (isPassingSessionLeft()) await sessionManager.logOut({ isForced: true });
  sendWhatWaits();
  sessionManager.onLogOut(() => DatabaseHelper.closeDatabase());

  platform.notifications.taps.listen((tap) => withPushMessages((push) => push.onNotificationTap(tap)));
  const launchTap = await platform.notifications.getLaunchTap();
  if (launchTap) await withPushMessages((push) => push.onNotificationTap(launchTap, { resumed: false }));
  await PassiveModeHelper.initialize();

  await platform.analytics.setCrashCollectionEnabled(true);
  installErrorHooks();
  await listenForPushMessages();
  startLifecycleListener();
  inBackground(startLinkListener());
  inBackground(startSharedFilesListener());
}

const inBackground = (work: Promise<unknown>) => void work.catch(Utils.logFailure);

/** An earlier start may have begun the recording, and a session can end before home opens. */
const endActivityInProgress = () =>
  import('./features/activities/domain/activity_in_progress').then((activity) =>
    activity.endActivityInProgress(),
  );

/** What was done without a network belongs to somebody: what sends it loads once a person has signed in. */
function sendWhatWaits() {
  const stop = sessionManager.sessionStateStream.listen((state) => {
    if (state !== SessionState.loggedIn) return;
    stop();
    import('./core/offline/offline_manager')
      .then(({ offlineManager }) => offlineManager.init())
      .catch((error) => {
        Utils.logFailure(error);
        sendWhatWaits();
      });
  });
}

/** Nobody gets messages before they have signed in: until then, what handles them isn't loaded. */
const withPushMessages = (
  work: (push: typeof import('./core/push/push_messages')) => Promise<void>,
): Promise<void> => import('./core/push/push_messages').then(work).catch(Utils.logFailure);

/** The first of the application's languages that matches the phone's; the country doesn't matter. */
async function initTranslator() {
  const [wanted = ''] = platform.build.getLanguages();
  const code = wanted.split('-')[0] as keyof typeof supportedLanguages;
  const locale = supportedLanguages[code] ?? supportedLanguages.en;
  void Utils.log(`Language code: ${locale.language}`);
  await translator.init(locale);
  await platform.preferences.set('languageCodeKey', locale.language);
}

async function listenForPushMessages() {
  const { push } = platform;
  sessionManager.onLogOut(({ isForced }) => (isForced ? undefined : manageUnregisterTokenResult()));
  inBackground(obtainPushAddress());
  const open = (message: PushMessage, resumed: boolean) =>
    withPushMessages((push) => push.messageHandler(message, { resumed }));
  push.messages.listen((message) => withPushMessages((push) => push.onForegroundMessage(message)));
  push.openedMessages.listen((message) => open(message, true));
  const initialMessage = await push.getInitialMessage();
  if (initialMessage) await open(initialMessage, false);
  const answerRinging = (resumed: boolean) =>
    sessionManager.credentials.refreshToken && withPushMessages((push) => push.answerRinging({ resumed }));
  void answerRinging(false);
  platform.lifecycle.state.listen((state) => state === 'resumed' && answerRinging(true));
}

/**
 * Keeps the address of whoever is signed in alive; a sign-in obtains a new one. A push service that is slow to answer
 * holds nobody up, and nobody is asked for a permission at the start. The address itself is never logged.
 */
async function obtainPushAddress() {
  if (!sessionManager.credentials.refreshToken) return;
  if (await platform.notifications.areEnabled()) await platform.push.getToken();
}

/** Whoever signs in next gets no message of the one before. */
async function manageUnregisterTokenResult() {
  // Where nothing may be shown there is no address, and to ask for one would open the browser's question.
  if (!(await platform.notifications.areEnabled())) return;
  const isUnregistered = await notificationsRepository.unregisterFcmToken(await platform.push.getToken());
  await Utils.log(`Unregistered FCM token: ${isUnregistered}`);
}

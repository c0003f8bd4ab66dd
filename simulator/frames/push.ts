import { onBackgroundMessage, onNotificationDismissed } from '@/core/push/background_messages';
import { isPassingSessionLeft } from '@/core/session/passing_session';
import { browserPlatform } from '@/platform/browser_platform';
import { installPlatform } from '@/platform/platform';
import { simulatedPlatform } from '../phone/simulated_platform';
import { connectPhone } from './connect';

/** Lives only for one push message that came while the application was not in front, or for a swiped notification. */
async function start() {
  const backgroundEvent = Number(new URLSearchParams(location.search).get('number'));
  const connection = await connectPhone({ context: 'push', backgroundEvent });
  if (!connection) return;
  const { push, notificationTap } = connection.phone.launch;
  installPlatform(simulatedPlatform(connection.phone, await browserPlatform()));
  if (push && !isPassingSessionLeft()) await onBackgroundMessage(push);
  if (notificationTap) await onNotificationDismissed(notificationTap);
  await connection.phone.call('finishBackgroundEvent');
}

await start();

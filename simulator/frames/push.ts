import { onBackgroundMessage } from '@/core/push/background_messages';
import { browserPlatform } from '@/platform/browser_platform';
import { installPlatform } from '@/platform/platform';
import { simulatedPlatform } from '../phone/simulated_platform';
import { connectPhone } from './connect';

/** Lives only for one push message, which arrived while the application was not in front. */
async function start() {
  const backgroundPush = Number(new URLSearchParams(location.search).get('number'));
  const connection = await connectPhone({ context: 'push', backgroundPush });
  if (!connection?.phone.launch.push) return;
  installPlatform(simulatedPlatform(connection.phone, await browserPlatform()));
  await onBackgroundMessage(connection.phone.launch.push);
  await connection.phone.call('finishBackgroundPush');
}

await start();

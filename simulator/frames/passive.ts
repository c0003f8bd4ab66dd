/*
 * Runs the passive mode service against a simulated phone, once it has its turn and the phone has
 * answered.
 */
import { stopRequests, tellReadingsSent, waitForTurn } from '@/platform/background_service/service_turn';
import { keepTimeInWorker } from '@/platform/background_service/worker_timers';
import { connectPhone } from './connect';

/** The background service on a simulated phone, which goes on after the application has been closed. */
async function start() {
  await waitForTurn();
  keepTimeInWorker();
  const connection = await connectPhone({ context: 'passive' });
  // Without a phone the service ends quietly, with no platform installed.
  if (!connection) return;
  const { phone } = connection;
  // These can load side by side, since nothing is used until all are there.
  const [{ browserPlatform }, { installPlatform }, { PassiveModeService }, { simulatedPlatform }] =
    await Promise.all([
      import('@/platform/browser_platform'),
      import('@/platform/platform'),
      import('@/features/passive_mode/domain/passive_mode_service'),
      import('../phone/simulated_platform'),
    ]);
  installPlatform(simulatedPlatform(phone, await browserPlatform()));
  // The service does not wait for the phone's reply to this call.
  const stop = () => void phone.call('endService');
  await new PassiveModeService({ stopRequests: stopRequests(), tellReadingsSent, stop }).start();
}

await start();

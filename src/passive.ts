import { endTurn, waitForTurn } from './platform/background_service/service_turn';
import { keepTimeInWorker } from './platform/background_service/worker_timers';

/** The background service's context. Most windows only wait here until another one's service has ended. */
async function main() {
  await waitForTurn();
  keepTimeInWorker(endTurn);
  const [{ browserPlatform }, service, { installPlatform }, { PassiveModeService }] = await Promise.all([
    import('./platform/browser_platform'),
    import('./platform/background_service/browser_background_service'),
    import('./platform/platform'),
    import('./features/passive_mode/domain/passive_mode_service'),
  ]);
  const browser = await browserPlatform();
  installPlatform({ ...browser, bluetooth: service.bluetoothOfApplication() ?? browser.bluetooth });
  await new PassiveModeService(service.browserServiceInstance()).start();
}

await main().catch((error) => {
  console.error(error);
  // Otherwise everybody would rely on a service that reads nothing.
  endTurn();
});

import type { BrowserContext, Page } from 'playwright-core';

/** The service worker's own names, which a page lacks. */
declare const registration: ServiceWorkerRegistration;
declare const clients: { matchAll(options: object): Promise<unknown[]> };

/** The push service and the person's notifications, as the installed service worker meets them. */
export async function workerOf(context: BrowserContext, page: Page) {
  const worker = context.serviceWorkers()[0] ?? (await context.waitForEvent('serviceworker'));
  const { origin } = new URL(worker.url());
  const devTools = await context.newCDPSession(page);
  const registrationId = new Promise<string>((resolve) => {
    devTools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
      const own = registrations.find(({ scopeURL }) => scopeURL.startsWith(origin));
      if (own) resolve(own.registrationId);
    });
  });
  await devTools.send('ServiceWorker.enable');
  return {
    async push(message: object) {
      const data = JSON.stringify(message);
      await devTools.send('ServiceWorker.deliverPushMessage', {
        origin,
        registrationId: await registrationId,
        data,
      });
    },
    countPages: () =>
      worker.evaluate(async () => (await clients.matchAll({ includeUncontrolled: true })).length),
    notifications: () =>
      worker.evaluate(async () =>
        (await registration.getNotifications()).map(({ title, body, silent }) => ({ title, body, silent })),
      ),
    /** An event made by a script may neither keep the worker awake nor open a window. */
    tapNotification: () =>
      worker.evaluate(async () => {
        const [notification] = await registration.getNotifications();
        const tap = Object.assign(new Event('notificationclick'), { notification, waitUntil: () => {} });
        dispatchEvent(tap);
      }),
  };
}

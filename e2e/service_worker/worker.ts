import type { BrowserContext, Page, Worker } from 'playwright-core';
import { expect } from 'vitest';

/** The service worker's own names, which a page lacks. */
declare const registration: ServiceWorkerRegistration;
declare const clients: { matchAll(options: object): Promise<unknown[]> };

/** Runs where the notification is shown. */
function watchNextNotification() {
  const next = { isShown: false };
  const { prototype } = ServiceWorkerRegistration;
  const { showNotification } = prototype;
  prototype.showNotification = async function (...values) {
    prototype.showNotification = showNotification;
    await showNotification.apply(this, values);
    next.isShown = true;
  };
  return next;
}

/** Runs in the worker, which looks for the address at which the person is reached only to give it up. */
function watchEndOfPushes() {
  const end = { isReached: false };
  const { prototype } = PushManager;
  const { getSubscription } = prototype;
  prototype.getSubscription = async () => {
    prototype.getSubscription = getSubscription;
    end.isReached = true;
    return null;
  };
  return end;
}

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
  const deliver = async (message: object) =>
    devTools.send('ServiceWorker.deliverPushMessage', {
      origin,
      registrationId: await registrationId,
      data: JSON.stringify(message),
    });
  return {
    /**
     * Done once the notification is there. A browser that is asked for its notifications while one is being shown
     * drops that one.
     */
    async push(message: object, shownBy: Pick<Worker, 'evaluateHandle'> = worker) {
      const next = await shownBy.evaluateHandle(watchNextNotification);
      await deliver(message);
      await expect.poll(() => next.evaluate(({ isShown }) => isShown)).toBe(true);
    },
    /** Done once the worker has given up the address to which the message was sent. */
    async pushInVain(message: object) {
      const end = await worker.evaluateHandle(watchEndOfPushes);
      await deliver(message);
      await expect.poll(() => end.evaluate(({ isReached }) => isReached)).toBe(true);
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

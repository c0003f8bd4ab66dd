import type { Updates } from './updates';

/** The service worker of a newer version brings all its parts with it. The start after that is its own. */
export const browserUpdates: Updates = {
  async install() {
    if (import.meta.env.MODE === 'production') await navigator.serviceWorker?.register('/service_worker.js');
  },
  async startNewest() {
    const registration = await navigator.serviceWorker?.getRegistration();
    await registration?.update();
    const newest = registration?.installing ?? registration?.waiting;
    if (!newest || !(await isInstalled(newest))) return false;
    location.reload();
    return true;
  },
};

const isInstalled = (worker: ServiceWorker) =>
  new Promise<boolean>((resolve) => {
    const follow = () => {
      if (worker.state === 'installing') return;
      worker.removeEventListener('statechange', follow);
      resolve(worker.state !== 'redundant');
    };
    worker.addEventListener('statechange', follow);
    follow();
  });

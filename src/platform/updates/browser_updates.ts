import { atMost } from '@/utils/waiting';
import { takeOver } from '../worker/worker_scope';
import type { Updates } from './updates';

/** The earlier version may have something to finish. */
const takingOverMs = 5000;

/** The service worker of a newer version brings all its parts with it. The start after that is its own. */
export const browserUpdates: Updates = {
  async install() {
    if (import.meta.env.MODE === 'production') await navigator.serviceWorker?.register('/service_worker.js');
  },
  async startNewest() {
    const registration = await navigator.serviceWorker?.getRegistration();
    await registration?.update();
    const newest = registration?.installing ?? registration?.waiting;
    if (!newest || !(await hasLeft(newest, ['installing']))) return false;
    // Whoever asks for it doesn't have to find and close all other windows first.
    newest.postMessage(takeOver);
    await atMost(takingOverMs, hasLeft(newest, ['installed', 'activating']), undefined);
    location.reload();
    return true;
  },
};

/** Answers whether it is of use once it is in none of these states any more. */
const hasLeft = (worker: ServiceWorker, states: readonly ServiceWorkerState[]) =>
  new Promise<boolean>((resolve) => {
    const follow = () => {
      if (states.includes(worker.state)) return;
      worker.removeEventListener('statechange', follow);
      resolve(worker.state !== 'redundant');
    };
    worker.addEventListener('statechange', follow);
    follow();
  });

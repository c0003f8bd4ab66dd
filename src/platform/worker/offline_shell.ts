import { matchPrecache, type PrecacheEntry, precacheAndRoute } from 'workbox-precaching';
import { openPages, worker } from './worker_scope';

const takeOver = 'takeOver';

/**
 * Stores every part of the application when the worker is installed, so that a screen that was never opened opens
 * without a network too. A reload brings a new version, unless another page still runs the old one: parts of both
 * don't fit together.
 */
export function serveOffline(parts: (PrecacheEntry | string)[]) {
  worker.addEventListener('message', (event) => {
    if (event.data === takeOver) event.waitUntil(worker.skipWaiting());
  });
  worker.addEventListener('fetch', (event) => {
    const { method, destination, url } = event.request;
    const isFile = new URL(url).pathname.includes('.');
    if (method !== 'GET' || destination !== 'document' || isFile) return;
    event.stopImmediatePropagation();
    event.respondWith(startPage(event.request));
  });
  precacheAndRoute(parts);
}

/** Looks like the start. Within its second no request keeps the old version busy, so the new one takes over. */
const updatePage = () =>
  new Response(
    '<!doctype html><title>Kelvora</title><img src="/splash.svg" style="position:fixed;inset:0;width:100%;height:100%" alt="">',
    { headers: { 'content-type': 'text/html', refresh: '1' } },
  );

/** The same page for every address: the application starts at its first screen. */
async function startPage(request: Request): Promise<Response> {
  const { waiting } = worker.registration;
  if (waiting && (await openPages()).length < 2) {
    waiting.postMessage(takeOver);
    return updatePage();
  }
  return (await matchPrecache('index.html')) ?? fetch(request);
}

import { PrecacheController, type PrecacheEntry } from 'workbox-precaching';
import { type FetchEvent, openPages, takeOver, worker } from './worker_scope';

const store = new PrecacheController();

/** Whether the file at this address is stored with the application. */
export const isPart = (url: string) => store.getCacheKeyForURL(fileOf(url)) !== undefined;

/** One file holds all icons: what follows the address of the file names one of them. */
const fileOf = (url: string) => url.split('#')[0];

/**
 * Stores every part of the application when the worker is installed, so that a screen that was never opened opens
 * without a network too. A reload brings a new version, unless another page still runs the old one: parts of both
 * don't fit together.
 */
export function serveOffline(parts: (PrecacheEntry | string)[]) {
  store.addToCacheList(parts);
  worker.addEventListener('install', (event) => event.waitUntil(storeParts()));
  worker.addEventListener('activate', (event) => void store.activate(event));
  worker.addEventListener('message', (event) => {
    if (event.data === takeOver) event.waitUntil(worker.skipWaiting());
  });
  worker.addEventListener('fetch', (event) => {
    const { method, destination, url } = event.request;
    const isFile = new URL(url).pathname.includes('.');
    if (method !== 'GET') return;
    if (destination === 'document' && !isFile) event.respondWith(startPage(event));
    else if (isPart(url)) event.respondWith(stored(url, event.request));
  });
}

/** What an earlier version has stored, or an attempt that was broken off, is not stored again. */
async function storeParts() {
  const cache = await caches.open(store.strategy.cacheName);
  const present = new Set((await cache.keys()).map(({ url }) => url));
  const missing = [...store.getURLsToCacheKeys()].filter(([, key]) => !present.has(key));
  const smallParts = await loadSmallParts();
  await Promise.all(
    missing.map(async ([url, key]) => {
      // A file whose name stays the same may lie in the browser's own cache as it was before.
      const part = smallParts(url) ?? (await load(url, { cache: key === url ? 'default' : 'reload' }));
      await cache.put(key, part);
    }),
  );
}

/**
 * Most parts are small programs. The build has written them into one file as well: a browser lets a worker that is
 * being installed ask for three files at a time, which would take most of a minute on a slow line.
 */
async function loadSmallParts() {
  const answer = await load('/small_parts.json', { cache: 'reload' });
  const headers = new Headers(answer.headers);
  headers.set('content-type', 'text/javascript');
  const programs: Record<string, string | undefined> = await answer.json();
  return (url: string) => {
    const program = programs[new URL(url).pathname];
    return program === undefined ? null : new Response(program, { headers });
  };
}

async function load(url: string, options: RequestInit): Promise<Response> {
  const answer = await fetch(url, options);
  if (!answer.ok) throw new Error(`${url} can't be stored: ${answer.status}`);
  return answer;
}

const stored = async (url: string, request: Request) =>
  (await store.matchPrecache(fileOf(url))) ?? fetch(request);

/** Looks like the start. Within its second no request keeps the old version busy, so the new one takes over. */
const updatePage = () =>
  new Response(
    '<!doctype html><title>Kelvora</title><img src="/splash.svg" style="position:fixed;inset:0;width:100%;height:100%" alt="">',
    { headers: { 'content-type': 'text/html', refresh: '1' } },
  );

/** The same page for every address: the application starts at its first screen. */
async function startPage({ request, clientId }: FetchEvent): Promise<Response> {
  const { waiting } = worker.registration;
  if (waiting && (await openPages()).every(({ id }) => id === clientId)) {
    waiting.postMessage(takeOver);
    return updatePage();
  }
  return stored('index.html', request);
}

import type { BrowserContext, JSHandle, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type RunningHost, startHost } from '../../host/server.ts';
import type { Platform } from '../../src/platform/platform.ts';
import { newProfile, openPhone, servePhone } from './phone_page.ts';

const project = { projectId: 'clinic', appId: '1:2:web:3', apiKey: 'key', messagingSenderId: '2' };
const vapidKey = Buffer.alloc(65, 4).toString('base64url');

let host: RunningHost;
let server: Awaited<ReturnType<typeof servePhone>>;
let profile: Awaited<ReturnType<typeof newProfile>>;
let browser: BrowserContext;
let page: Page;
let phone: JSHandle<Platform>;
/** The endpoints for which Firebase has given a token. */
const registered: string[] = [];

beforeAll(async () => {
  const remoteConfig = { firebase: { ...project, vapidKey } };
  host = await startHost({ port: 0, folder: 'public', remoteConfig });
  server = await servePhone({ '/remote-config.json': { target: host.url } });
  profile = await newProfile();
  browser = await profile.start();
  await browser.addInitScript(playPushService);
  await playFirebase(browser);
  ({ page, phone } = await openPhone(browser, server.url));
});

afterAll(async () => {
  await browser?.close();
  await profile?.remove();
  await server?.close();
  await host?.stop();
});

/** A browser without a person has no push service: it gives a new endpoint for each subscription. */
function playPushService() {
  let subscription: unknown = null;
  let count = 0;
  PushManager.prototype.getSubscription = async () => subscription as PushSubscription;
  PushManager.prototype.subscribe = async (options) => {
    count += 1;
    subscription = {
      endpoint: `https://push.example/${count}`,
      options,
      getKey: () => new ArrayBuffer(16),
      unsubscribe: async () => {
        subscription = null;
        return true;
      },
    };
    return subscription as PushSubscription;
  };
}

async function playFirebase(context: BrowserContext) {
  await context.route('https://firebaseinstallations.googleapis.com/**', (route) =>
    route.fulfill({
      json: { fid: 'phone', refreshToken: 'r', authToken: { token: 'a', expiresIn: '604800s' } },
    }),
  );
  await context.route('https://fcmregistrations.googleapis.com/**', (route) => {
    const { web } = route.request().postDataJSON() ?? {};
    if (web) registered.push(web.endpoint);
    return route.fulfill({ json: { token: `token ${registered.length}` } });
  });
}

const token = () => phone.evaluate(({ push }) => push.getToken());

test('the address for push messages is one of Firebase, until it is given up', async () => {
  await expect(token()).rejects.toThrow('no push messages');
  const limits = { timeoutMs: 5000, minimumIntervalMs: 0 };
  await phone.evaluate(({ remoteConfig }, given) => remoteConfig.fetchAndActivate(given), limits);

  // A new installation has no worker yet, and the person has not said whether notifications may be shown.
  let isReachable = false;
  const reachable = phone.evaluate(({ push }) => push.whenReachable()).then(() => (isReachable = true));
  await page.evaluate(async () => {
    await navigator.serviceWorker.register('/worker.js');
    await navigator.serviceWorker.ready;
  });
  expect(isReachable).toBe(false);
  await browser.grantPermissions(['notifications'], { origin: new URL(server.url).origin });
  await reachable;

  // An earlier version subscribed with a key that Firebase doesn't know.
  await page.evaluate(async () => {
    const { pushManager } = await navigator.serviceWorker.ready;
    await pushManager.subscribe({ applicationServerKey: new Uint8Array(65) });
  });
  expect([await token(), await token()]).toEqual(['token 1', 'token 1']);
  await phone.evaluate(({ push }) => push.deleteToken());
  expect(await token()).toBe('token 2');
  expect(registered).toEqual(['https://push.example/2', 'https://push.example/3']);
});

test('the notifications that pass a test go, also those that the push service’s message asks for', async () => {
  const left = await phone.evaluate(async ({ notifications }) => {
    const plain = { color: '', channelId: '', channelName: '', importance: 'high', hasSound: false } as const;
    for (const [id, title] of ['call', 'text'].entries())
      await notifications.show({ ...plain, id, title, body: null, payload: title });
    const worker = await navigator.serviceWorker.ready;
    await worker.showNotification('pushed', { data: { openedPush: { data: { message: 'call' } } } });
    const titles = async () => (await worker.getNotifications()).map(({ title }) => title).toSorted();
    await notifications.removeWhere(({ id, payload }) => id === null && payload === '{"message":"call"}');
    const first = await titles();
    await notifications.removeWhere(({ payload }) => payload === 'call');
    return [first, await titles()];
  });
  expect(left).toEqual([['call', 'text'], ['text']]);
});

import type { BrowserContext, JSHandle, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import type { Permission } from '../../src/platform/permissions/permissions.ts';
import type { Platform } from '../../src/platform/platform.ts';
import { newProfile, openPhone, phoneOf, servePhone } from './phone_page.ts';

let server: Awaited<ReturnType<typeof servePhone>>;
let profile: Awaited<ReturnType<typeof newProfile>>;
let browser: BrowserContext;
let page: Page;
let phone: JSHandle<Platform>;

beforeAll(async () => {
  server = await servePhone();
  profile = await newProfile();
  browser = await profile.start(['--use-fake-device-for-media-stream']);
});
afterAll(async () => {
  await browser?.close();
  await profile?.remove();
  await server?.close();
});
beforeEach(async () => {
  ({ page, phone } = await openPhone(browser, server.url));
});
afterEach(() => page.close());

test('the device recognises its user, or not', async () => {
  const check = () =>
    phone.evaluate(async ({ biometrics }) => [
      await biometrics.getAvailableKinds(),
      (await biometrics.isSupported()) && (await biometrics.authenticate('Sign in')),
    ]);
  expect(await check()).toEqual([[], false]);

  const device = await browser.newCDPSession(page);
  await device.send('WebAuthn.enable');
  const { authenticatorId } = await device.send('WebAuthn.addVirtualAuthenticator', {
    options: {
      protocol: 'ctap2',
      transport: 'internal',
      hasUserVerification: true,
      isUserVerified: true,
      hasResidentKey: true,
      automaticPresenceSimulation: true,
    },
  });
  const setRecognised = (isUserVerified: boolean) =>
    device.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified });

  expect(await check()).toEqual([['strong', 'weak'], true]);
  expect(await check()).toEqual([['strong', 'weak'], true]);
  await setRecognised(false);
  expect(await check()).toEqual([['strong', 'weak'], false]);
  await setRecognised(true);
  expect(await check()).toEqual([['strong', 'weak'], true]);
});

const permissions: [Permission, string][] = [
  ['location', 'geolocation'],
  ['camera', 'camera'],
  ['microphone', 'microphone'],
  ['notifications', 'notifications'],
];

test.each(permissions)('%s: what the person has decided is told', async (permission, name) => {
  const session = await browser.browser()!.newBrowserCDPSession();
  const { origin } = new URL(server.url);
  const statuses: unknown[] = [];
  for (const setting of ['prompt', 'granted', 'denied'] as const) {
    await session.send('Browser.setPermission', { permission: { name }, setting, origin });
    statuses.push(await phone.evaluate((platform, asked) => platform.permissions.check(asked), permission));
    if (setting === 'prompt') continue;
    statuses.push(await phone.evaluate((platform, asked) => platform.permissions.request(asked), permission));
  }
  expect(statuses).toEqual(['denied', 'granted', 'granted', 'permanentlyDenied', 'permanentlyDenied']);
});

test('a call that comes before anybody has touched the page is heard from the first touch on', async () => {
  const untouched = await browser.newPage();
  await untouched.goto(server.url);
  const session = await browser.newCDPSession(untouched);
  /** What a page evaluates for a test counts as a touch otherwise. */
  const evaluate = async (expression: string) =>
    (await session.send('Runtime.evaluate', { expression, awaitPromise: true, returnByValue: true })).result
      .value;
  await evaluate(`
    AudioContext = class extends AudioContext { constructor() { super(); self.audio = this; } };
    import('/src/platform/ringtone/browser_ringtone.ts').then(({ browserRingtone }) => browserRingtone.play());
  `);
  expect(await evaluate('audio.state')).toBe('suspended');
  await untouched.mouse.click(10, 10);
  await expect.poll(() => evaluate('audio.state')).toBe('running');
  await untouched.close();
});

test('the position is that of the device', async () => {
  await browser.grantPermissions(['geolocation'], { origin: new URL(server.url).origin });
  await browser.setGeolocation({ latitude: 38.7, longitude: -9.1, accuracy: 12 });
  const position = await phone.evaluate(async ({ location }) => {
    const { time, ...place } = await location.getPosition();
    return { ...place, isNow: Math.abs(Date.now() - time.getTime()) < 60_000 };
  });
  expect(position).toEqual({ latitude: 38.7, longitude: -9.1, accuracy: 12, isNow: true });
});

test('network and lifecycle are followed', async () => {
  const heard = await phone.evaluateHandle(({ connectivity, lifecycle }) => {
    const events: string[] = [connectivity.kind.value, lifecycle.state.value];
    connectivity.kind.listen((kind) => events.push(kind));
    lifecycle.state.listen((state) => events.push(state));
    return events;
  });
  await browser.setOffline(true);
  await expect.poll(() => heard.jsonValue()).toContain('none');
  await browser.setOffline(false);
  await expect.poll(async () => (await heard.jsonValue()).length).toBe(4);
  await page.evaluate(() => {
    let isHidden = true;
    Object.defineProperty(document, 'hidden', { get: () => isHidden });
    document.dispatchEvent(new Event('visibilitychange'));
    isHidden = false;
    document.dispatchEvent(new Event('visibilitychange'));
  });
  await expect
    .poll(() => heard.jsonValue())
    .toEqual(['wifi', 'resumed', 'none', 'wifi', 'hidden', 'paused', 'resumed']);
});

test('a link in the address counts once', async () => {
  const link = 'https://server.example/one';
  await page.goto(`${server.url}?link=${encodeURIComponent(link)}`);
  phone = await phoneOf(page);
  expect(await phone.evaluate(({ links }) => links.getInitialLink())).toBe(link);
  await page.reload();
  phone = await phoneOf(page);
  expect(await phone.evaluate(({ links }) => links.getInitialLink())).toBeNull();
});

test('an address opens beside the application, which the page cannot reach', async () => {
  const opened = browser.waitForEvent('page');
  const answers = await phone.evaluate(
    async ({ screen }, url) => [await screen.openUrl('javascript:alert(1)'), await screen.openUrl(url)],
    server.url,
  );
  expect(answers).toEqual([false, true]);
  const other = await opened;
  await other.waitForURL(server.url);
  expect(await other.evaluate(() => window.opener)).toBeNull();
  await other.close();
});

test('build, device and battery are described', async () => {
  const facts = await phone.evaluate(async ({ build, battery }) => ({
    flavor: await build.getFlavor(),
    version: await build.getVersion(),
    device: await build.getDeviceInformation(),
    battery: await battery.status.until((status) => status !== null),
  }));
  expect(facts).toMatchObject({
    flavor: 'prod',
    version: expect.stringMatching(/^\d+\.\d+\.\d+$/),
    device: { manufacturer: expect.stringMatching(/Chrom/), model: expect.stringMatching(/./) },
    battery: { level: expect.any(Number), isCharging: expect.any(Boolean) },
  });
});

import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import type { BrowserContext } from 'playwright-core';
import { build } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type DemoPlatform, startDemoPlatform } from '../../demo/server.ts';
import { type RunningHost, startHost } from '../../host/server.ts';
import { kill, newProfile } from '../browser_phone/phone_page.ts';

declare global {
  interface Window {
    phone: typeof import('./measuring_phone.ts');
    list(value: number): void;
  }
}

let demo: DemoPlatform;
let host: RunningHost;
let folder: string;
let profile: Awaited<ReturnType<typeof newProfile>>;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'measuring-phone-'));
  await build({
    configFile: false,
    logLevel: 'error',
    root: 'e2e/measurements',
    publicDir: false,
    resolve: { alias: { '@': resolve('src'), '@assets': resolve('assets') } },
    build: {
      outDir: folder,
      target: 'es2023',
      rolldownOptions: { input: 'e2e/measurements/measuring_phone.html' },
    },
  });
  demo = await startDemoPlatform({ port: 0, log: () => {} });
  host = await startHost({ port: 0, folder, remoteConfig: { instances: [{ name: 'Demo', url: demo.url }] } });
  profile = await newProfile();
});

afterAll(async () => {
  await profile?.remove();
  await host?.stop();
  await demo?.stop();
  await rm(folder, { recursive: true });
});

async function openPhone(browser: BrowserContext) {
  const page = await browser.newPage();
  await page.goto(`${host.url}/measuring_phone.html`);
  await page.waitForFunction(() => window.phone !== undefined);
  await page.evaluate((url) => window.phone.start(url), demo.url);
  return page;
}

const uploads = () => demo.received.filter(({ path }) => path.endsWith('/Mhr/Measurements'));

test('a reading that was listed reaches the server once, whenever the browser is killed', {
  retry: 0,
}, async () => {
  const listed: number[] = [];
  const counts = {
    'a reading was listed': () => listed.length,
    'a batch has arrived': () => uploads().length,
    'a batch was answered': () => uploads().filter(({ status }) => status !== null).length,
  };
  const moments = [0, 2, 8, 32].flatMap((delayMs) =>
    Object.entries(counts).map(([event, count]) => ({ event, count, delayMs })),
  );
  for (const [round, { event, count, delayMs }] of moments.entries()) {
    const browser = await profile.start();
    await browser.exposeFunction('list', (value: number) => listed.push(value));
    // The application and its background service.
    const pages = [await openPhone(browser), await openPhone(browser)];
    const before = count();
    for (const [context, page] of pages.entries()) {
      const firstValue = (round * pages.length + context + 1) * 10_000;
      const device = ['020000000080', '020000000030'][context];
      page
        .evaluate(([mac, first]) => window.phone.keepMeasuring(mac, first, window.list), [
          device,
          firstValue,
        ] as const)
        .catch(() => {});
      page.evaluate(() => window.phone.keepSending()).catch(() => {});
    }
    await expect.poll(count, { interval: 1, message: event }).toBeGreaterThan(before + 2);
    await new Promise((done) => setTimeout(done, delayMs));
    await kill(browser);
  }

  const browser = await profile.start();
  expect(await (await openPhone(browser)).evaluate(() => window.phone.send())).toBe(0);
  await browser.close();

  const values = demo.data.measurements.map((measurement) => Number(measurement.values[0]));
  const held = values.filter((value) => value >= 10_000);
  expect(held).toHaveLength(new Set(held).size);
  expect(listed.filter((value) => !held.includes(value))).toEqual([]);
});

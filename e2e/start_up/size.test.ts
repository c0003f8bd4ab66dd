import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, chromium } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type RunningHost, startHost } from '../../host/server.ts';
import { buildPages } from '../../scripts/built_pages.ts';
import { chromiumPath } from '../../scripts/chromium.ts';
import { scriptBytesUpToLogin } from './scripts_up_to_login.ts';

let folder: string;
let host: RunningHost;
let browser: Browser;
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'application-'));
  buildPages(folder, 'production');
  host = await startHost({ folder, port: 0 });
  browser = await chromium.launch({ executablePath: chromiumPath() });
});
afterAll(async () => {
  await browser?.close();
  await host?.stop();
  await rm(folder, { recursive: true });
});

test('a slow line has little to load up to the login screen', async () => {
  // What the service worker stores for later is no part of the start.
  const page = await browser.newPage({ serviceWorkers: 'block' });
  const size = await scriptBytesUpToLogin(page, host.url);
  // React alone is as large: less would mean that not everything was seen.
  expect(size).toBeGreaterThan(60_000);
  expect(size).toBeLessThanOrEqual(150_000);
});

import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium, type Frame, type JSHandle, type Page } from 'playwright-core';
import { createServer, type ProxyOptions } from 'vite';
import { chromiumPath } from '../../scripts/chromium.ts';
import type { Platform } from '../../src/platform/platform.ts';

/** Serves an empty page that can load the browser's phone straight from the sources. */
export async function servePhone(proxy?: Record<string, ProxyOptions>) {
  const server = await createServer({
    logLevel: 'error',
    // Test files run side by side.
    cacheDir: `node_modules/.vite/browser_phone_${process.env.VITEST_POOL_ID}`,
    optimizeDeps: {
      entries: [],
      include: ['sql.js', '@firebase/app', '@firebase/messaging', '@ericblade/quagga2'],
    },
    server: { port: 0, host: 'localhost', proxy, hmr: false, watch: null },
    plugins: [
      {
        name: 'empty-page',
        configureServer: ({ middlewares }) => {
          middlewares.use('/worker.js', (_request, response) => {
            response.setHeader('content-type', 'text/javascript').end('');
          });
          middlewares.use('/phone', (_request, response) => {
            response.setHeader('content-type', 'text/html').end('<!doctype html><title>Phone</title>');
          });
        },
      },
    ],
  });
  await server.listen();
  const { port } = server.httpServer!.address() as { port: number };
  return { url: `http://localhost:${port}/phone`, close: () => server.close() };
}

/** A browser's profile, which stays when the browser ends. */
export async function newProfile() {
  const folder = await mkdtemp(join(tmpdir(), 'phone-'));
  return {
    start: (args: string[] = []): Promise<BrowserContext> =>
      chromium.launchPersistentContext(folder, {
        executablePath: chromiumPath(),
        headless: true,
        args,
        viewport: { width: 360, height: 800 },
      }),
    folder,
    remove: () => rm(folder, { recursive: true, force: true, maxRetries: 5 }),
  };
}

/** As a phone does that needs the memory: nothing in the browser hears of it. */
export async function kill(browser: BrowserContext) {
  const session = await browser.browser()!.newBrowserCDPSession();
  const { processInfo } = await session.send('SystemInfo.getProcessInfo');
  const ended = browser.waitForEvent('close');
  process.kill(processInfo.find(({ type }) => type === 'browser')!.id, 'SIGKILL');
  await ended;
}

/** Written as text, since it names a module that the page loads and not the test. */
const createPhone =
  "import('/src/platform/browser_platform.ts').then(({ browserPlatform }) => browserPlatform())";

export const phoneOf = (page: Page | Frame) =>
  page.evaluateHandle(createPhone) as Promise<JSHandle<Platform>>;

export async function openPhone(context: BrowserContext, url: string) {
  const page = await context.newPage();
  await page.goto(url);
  return { page, phone: await phoneOf(page) };
}

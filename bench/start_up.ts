/*
 * Measures a first start in a browser without cache or storage of the application: the size of the
 * scripts, the first paint and the files that arrive after the splash screen. Each measurement
 * gets a throttled page in a context of its own, which is thrown away afterwards, so none finds
 * what another has loaded. The splash screen and an empty page are painted in turns and compared
 * by their medians.
 */
import { type Browser, chromium, type Page } from 'playwright-core';
import { scriptBytesUpToLogin } from '../e2e/start_up/scripts_up_to_login.ts';
import { startHost } from '../host/server.ts';
import { chromiumPath } from '../scripts/chromium.ts';
import { type Figure, median } from './figure.ts';

const rounds = 9;
/** Phones are slower than the machines on which applications are written. */
const slowdown = 4;

/** What the first start costs: a browser that has nothing of the application yet. */
export async function* startUpFigures(folder: string): AsyncGenerator<Figure> {
  const host = await startHost({ folder, port: 0 });
  const browser = await chromium.launch({ executablePath: chromiumPath() });
  const size = await onNewPhone(browser, (page) => scriptBytesUpToLogin(page, host.url));
  yield { what: 'JavaScript up to the login screen, gzipped', value: size / 1000, unit: 'kB', limit: 150 };

  const times: { splash: number[]; empty: number[] } = { splash: [], empty: [] };
  for (let round = 0; round < rounds; round += 1) {
    times.empty.push(await onNewPhone(browser, (page) => firstPaint(page, `${host.url}/empty.html`)));
    times.splash.push(await onNewPhone(browser, (page) => firstPaint(page, host.url)));
  }
  yield {
    what: 'The splash screen paints',
    value: median(times.splash),
    unit: 'ms',
    comparison: { what: 'an empty React page', value: median(times.empty) },
    limit: 1.3,
  };

  const late = await onNewPhone(browser, (page) => partsLoadedAfterSplash(page, host.url));
  yield { what: 'Files of the login screen that load after the splash', value: late, unit: '', limit: 0 };
  await browser.close();
  await host.stop();
}

async function onNewPhone<T>(browser: Browser, measure: (page: Page) => Promise<T>): Promise<T> {
  // What the service worker stores for later is no part of the start.
  const context = await browser.newContext({
    serviceWorkers: 'block',
    viewport: { width: 360, height: 740 },
  });
  const page = await context.newPage();
  const tools = await context.newCDPSession(page);
  // Has to be in force before the page goes anywhere, or the start would run at full speed.
  await tools.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
  const measured = await measure(page);
  await context.close();
  return measured;
}

async function firstPaint(page: Page, url: string): Promise<number> {
  await page.goto(url);
  // Gives undefined until the browser has noted the paint, and the waiting goes on for as long.
  const paint = await page.waitForFunction(
    () => performance.getEntriesByName('first-contentful-paint')[0]?.startTime,
  );
  return (await paint.jsonValue())!;
}

/** Counts the files; what the application asks a server is no part of it. */
async function partsLoadedAfterSplash(page: Page, url: string): Promise<number> {
  // Runs before the page's own scripts, so no change of screens can come too early for the
  // observer.
  await page.addInitScript(() => {
    new MutationObserver((_, observer) => {
      // The next screen has been laid over the splash screen.
      if (document.querySelectorAll('[data-testid=route]').length < 2) return;
      performance.mark('splash-ends');
      observer.disconnect();
    }).observe(document, { childList: true, subtree: true });
  });
  await page.goto(url);
  await page.getByPlaceholder('User name').waitFor();
  // Files that are still on their way at the login form must be in the list too.
  await page.waitForLoadState('networkidle');
  return page.evaluate(() => {
    const [{ startTime: end }] = performance.getEntriesByName('splash-ends');
    const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    // What counts is the end of loading: with the splash over at 900 ms, a file that came from 700
    // to 950 counts, one that was done at 880 does not. A file from the cache has a transfer size
    // of 0 and is left out.
    return files.filter(
      ({ initiatorType, responseEnd, transferSize }) =>
        responseEnd > end && transferSize > 0 && initiatorType !== 'fetch',
    ).length;
  });
}

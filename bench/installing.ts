import { chromium } from 'playwright-core';
import { startHost } from '../host/server.ts';
import { chromiumPath } from '../scripts/chromium.ts';
import type { Figure } from './figure.ts';
import { openSlowLine } from './slow_line.ts';

/** How long a new phone takes until it can be called, and starts without a network. Takes a folder with built pages. */
export async function* installingFigures(folder: string): AsyncGenerator<Figure> {
  const host = await startHost({ folder, port: 0 });
  const line = await openSlowLine(host.url);
  const browser = await chromium.launch({
    executablePath: chromiumPath(),
    // A service worker takes no certificate that only the page's context ignores.
    args: ['--ignore-certificate-errors'],
  });
  const page = await browser.newPage({ viewport: { width: 360, height: 740 } });
  const start = performance.now();
  await page.goto(line.url, { waitUntil: 'commit', timeout: 60_000 });
  await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
  const value = performance.now() - start;
  const needed = line.neededMs();
  await browser.close();
  line.close();
  await host.stop();
  yield {
    what: 'From the first opening on a slow line until all is stored',
    value: value / 1000,
    unit: 's',
    comparison: { what: 'what the line needs for the bytes', value: needed / 1000 },
    limit: 3,
  };
}

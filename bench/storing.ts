/*
 * Compares how long one more reading takes beside ten stored ones and beside ten thousand. Two
 * pages of the same browser are filled first, then asked in turns for the time of one insertion,
 * and the medians make the ratio.
 */
import { type Browser, chromium, type Page } from 'playwright-core';
import { startHost } from '../host/server.ts';
import { chromiumPath } from '../scripts/chromium.ts';
import { type Figure, median } from './figure.ts';

const rounds = 15;

/** What it costs to keep one more reading. Takes a folder in which the pages of the bench have been built. */
export async function* storingFigures(folder: string): AsyncGenerator<Figure> {
  const host = await startHost({ folder, port: 0 });
  const browser = await chromium.launch({ executablePath: chromiumPath() });
  const [few, many] = [
    await pageWithReadings(browser, host.url, 10),
    await pageWithReadings(browser, host.url, 10_000),
  ];
  const times: { few: number[]; many: number[] } = { few: [], many: [] };
  for (let round = 0; round < rounds; round += 1) {
    // Each call leaves its reading stored, so the ten have become 25 after the last round.
    times.few.push(await few.evaluate(() => window.storeOneMore()));
    times.many.push(await many.evaluate(() => window.storeOneMore()));
  }
  await browser.close();
  await host.stop();
  yield {
    what: 'A reading is stored beside ten thousand others',
    value: median(times.many),
    unit: 'ms',
    comparison: { what: 'beside ten', value: median(times.few) },
    limit: 5,
  };
}

async function pageWithReadings(browser: Browser, url: string, count: number): Promise<Page> {
  // A context has its own storage, so the two pages do not see each other's readings.
  const context = await browser.newContext({ serviceWorkers: 'block' });
  const page = await context.newPage();
  await page.goto(`${url}/waiting_readings.html?count=${count}&patient=1`);
  await page.waitForFunction(() => document.title === 'Stored', null, { timeout: 120_000 });
  return page;
}

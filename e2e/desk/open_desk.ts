import { chromium } from 'playwright-core';
import { chromiumPath } from '../../scripts/chromium.ts';
import { startDemonstration } from '../../scripts/demonstration.ts';
import type { PhoneName } from '../../simulator/desk/desk_api.ts';

/**
 * The phones on the desk in a browser, with a host and a demo platform of their own.
 * The query is the desk's preset: `openDesk('?instance=Rosewood&languages=pt-PT')`.
 */
export async function openDesk(query = '') {
  const demonstration = await startDemonstration({ port: 0, platformPort: 0 });
  const browser = await chromium.launch({
    executablePath: chromiumPath(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  });
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
  await page.goto(demonstration.url + query);
  await page.waitForFunction(() => window.desk !== undefined);
  return {
    /** The desk: what surrounds the phones is `page.evaluate(() => desk.phones.patient.pressHome())`. */
    page,
    platform: demonstration.platform,
    /** The application's screen on a phone. */
    application: (phone: PhoneName = 'patient') => page.frameLocator(`iframe[name=${phone}]`),
    async close() {
      await browser.close();
      await demonstration.stop();
    },
  };
}

import { type Browser, chromium } from 'playwright-core';
import { afterAll, beforeAll, test } from 'vitest';
import { chromiumPath } from '../../scripts/chromium.ts';
import { startDemonstration } from '../../scripts/demonstration.ts';

let demonstration: Awaited<ReturnType<typeof startDemonstration>>;
let browser: Browser;
beforeAll(async () => {
  demonstration = await startDemonstration({ port: 0, platformPort: 0 });
  browser = await chromium.launch({ executablePath: chromiumPath() });
});
afterAll(async () => {
  await browser?.close();
  await demonstration?.stop();
});

const address = () => `http://localhost:${demonstration.host.port}/?link=Rosewood`;

test.each(['texts-*.json', 'splash*.js'])(
  'the first start gets over the loss of a part: %s',
  async (part) => {
    const page = await browser.newPage();
    await page.route(`**/assets/${part}`, (route) => route.abort(), { times: 1 });
    await page.goto(address());
    await page.getByPlaceholder('User name').waitFor();
  },
);

/** What a browser answers on a phone without any room. */
function refuseStores() {
  IDBFactory.prototype.open = () => {
    const error = new DOMException('Encountered full disk while opening backing store', 'QuotaExceededError');
    const opening = { error } as IDBOpenDBRequest;
    setTimeout(() => opening.onerror?.(new Event('error')));
    return opening;
  };
}

test('on a phone whose stores can not be opened, people sign in all the same', async () => {
  const page = await browser.newPage();
  await page.addInitScript(refuseStores);
  await page.goto(address());
  await page.getByPlaceholder('User name').fill('anna');
  await page.getByPlaceholder('Password').fill('sunflower');
  await page.getByRole('button', { name: 'Sign in' }).click();
  await page.getByTestId('loginMethodScreen.skip').click();
  await page.getByTestId('utilizationOptionsScreen.skip').click();
  await page.getByText('Next tasks').waitFor();
});

import { expect, test } from 'vitest';
import { readyPushes } from '../simulator/phone/ready_pushes.ts';
import { startApplication } from './start_application.ts';

const application = await startApplication();

test('a call rings on a phone whose application is closed', async () => {
  const { device } = await application.openPhone({ instance: 'Rosewood' });
  await expect.poll(() => device.evaluate((phone) => phone.channels.length)).toBeGreaterThan(0);
  await device.evaluate((phone, push) => {
    phone.close();
    phone.sendPush(push);
  }, readyPushes['Incoming call']());
  const state = () => device.evaluate(({ isRinging, place }) => ({ isRinging, place }));
  await expect.poll(state).toEqual({ isRinging: true, place: 'home' });
  await device.evaluate((phone) => phone.tapNotification(phone.notifications[0].number));
  await expect.poll(state).toEqual({ isRinging: false, place: 'application' });
});

test('what the application stored survives a restart, and goes with all its data', async () => {
  const { device, screen } = await application.openPhone();
  const page = screen.locator('body');
  const stores = () => page.evaluate(async () => (await indexedDB.databases()).map(({ name }) => name));
  await page.evaluate(async () => {
    const request = indexedDB.open('left behind');
    await new Promise((resolve) => request.addEventListener('success', resolve));
  });
  await device.evaluate((phone) => phone.restart());
  expect(await stores()).toContain('left behind');
  await device.evaluate((phone) => phone.deleteAllData());
  await expect.poll(stores).not.toContain('left behind');
});

test('letters follow the text size that is set on the phone, up to 150 %', async () => {
  const { desk, screen } = await application.openPhone();
  const inBrowser = await desk.context().newPage();
  await inBrowser.setViewportSize({ width: 360, height: 800 });
  await inBrowser.goto(new URL('/', desk.url()).href);
  for (const [page, body] of [
    [desk, screen.locator('body')],
    [inBrowser, inBrowser.locator('body')],
  ] as const) {
    const browser = await desk.context().newCDPSession(page);
    const sizeAt = async (scale: number) => {
      await browser.send('Emulation.setEmulatedOSTextScale', { scale });
      return body.evaluate((element) => getComputedStyle(element).fontSize);
    };
    const sizes = async () => [await sizeAt(1), await sizeAt(1.5), await sizeAt(2)];
    await expect.poll(sizes).toEqual(['16px', '24px', '24px']);
  }
});

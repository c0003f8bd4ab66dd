import { afterAll, beforeAll, expect, test } from 'vitest';
import { readyPushes } from '../../simulator/phone/ready_pushes.ts';
import { openDesk } from './open_desk.ts';

let desk: Awaited<ReturnType<typeof openDesk>>;

beforeAll(async () => {
  desk = await openDesk('?instance=Rosewood&version=2.3.4');
});

afterAll(() => desk?.close());

test('a call rings on a phone whose application is closed', async () => {
  const { page } = desk;
  await page.waitForFunction(() => window.desk.phones.patient.channels.length > 0);
  await page.evaluate((push) => {
    const phone = window.desk.phones.patient;
    phone.close();
    phone.sendPush(push);
  }, readyPushes['Incoming call']());
  await page.waitForFunction(() => window.desk.phones.patient.isRinging);
  await page.getByRole('button', { name: /Incoming call Incoming calls/ }).click();
  await page.waitForFunction(() => !window.desk.phones.patient.isRinging);
  expect(await page.evaluate(() => window.desk.phones.patient.place)).toBe('application');
});

test('what the application stored survives a restart, and goes with all its data', async () => {
  const { page } = desk;
  const application = async () => {
    await page.waitForFunction(() => window.desk.phones.patient.isConnected);
    return page.frame('patient')!;
  };
  const stores = async () => {
    const all = await (await application()).evaluate(() => indexedDB.databases());
    return all.map(({ name }) => name);
  };
  await (await application()).evaluate(() => void indexedDB.open('left behind'));
  await page.evaluate(() => window.desk.phones.patient.restart());
  expect(await stores()).toContain('left behind');
  await page.evaluate(() => window.desk.phones.patient.deleteAllData());
  await expect.poll(stores).not.toContain('left behind');
});

/*
 * Runs a simulated phone and the application's side of it together, joined by a real message
 * channel, and checks what crosses between them: requests, notifications, pushes, permissions,
 * Bluetooth and health data. The tests act on `phone` as its owner would and on the loaded
 * application as its own code would. What the phone sends arrives later, so such results are
 * polled, while the phone's own state can be read at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LifecycleState } from '@/platform/lifecycle/lifecycle';
import type { Platform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { DeviceShelf } from '../devices/device_shelf';
import { EmulatedDevice, gattService } from '../devices/emulated_device';
import { PhoneLink } from './phone_link';
import { SimulatedPhone } from './simulated_phone';
import { simulatedPlatform } from './simulated_platform';

let shelf: DeviceShelf;
let phone: SimulatedPhone;
let ports: MessagePort[];

beforeEach(() => {
  shelf = new DeviceShelf();
  phone = new SimulatedPhone('patient', shelf);
  ports = [];
});

// Both ends are closed, so that no message of one test is handled during the next.
afterEach(() => {
  for (const port of ports) port.close();
});

/** What the application's page does when it loads. */
function loadApplication(browser: Platform = testPlatform()) {
  // Takes the place of the exchange of hello and welcome: one port goes straight to the phone, the
  // other to the link. A second call in the same test works as a reload of the page.
  const { port1, port2 } = new MessageChannel();
  ports.push(port1, port2);
  const { isEmptied, ...welcome } = phone.connect({ context: 'application' }, port1);
  return { ...simulatedPlatform(new PhoneLink(port2, welcome), browser), isEmptied };
}

const note = {
  id: 7,
  title: 'Kelvora',
  body: 'Incoming call',
  color: '#fff',
  channelId: 'calls',
  channelName: 'Calls',
  importance: 'high' as const,
  hasSound: true,
  payload: '{"message":"{}"}',
};

test('a request under way fails when the network goes, and later ones at once', async () => {
  const browser = testPlatform();
  // Never settles, so only the loss of the network can end the request.
  const send = vi.fn(() => new Promise<never>(() => {}));
  phone.open();
  const application = loadApplication({ ...browser, http: { send } });
  const request = { method: 'GET', url: 'http://x/', headers: {}, timeoutMs: 1, fingerprints: [] };
  const underWay = application.http.send(request);
  phone.change({ network: 'none' });
  await expect(underWay).rejects.toMatchObject({ failure: 'connection' });
  await expect(application.http.send(request)).rejects.toMatchObject({ failure: 'connection' });
  // The second request was refused before it got to the browser.
  expect(send).toHaveBeenCalledTimes(1);
});

test('a tapped notification reaches the application before it is in front again', async () => {
  phone.open();
  const application = loadApplication();
  // One list for both listeners, so that it shows the order between taps and states.
  const seen: (LifecycleState | number)[] = [];
  application.lifecycle.state.listen((state) => seen.push(state));
  application.notifications.taps.listen(({ id }) => seen.push(id));
  await application.notifications.show(note);
  phone.pressHome();
  phone.tapNotification(phone.notifications[0].number);
  // The tap, 7, stands between `paused` and the way back through `hidden` and `inactive`; a tap
  // handed over only after `resumed` would come last.
  await expect.poll(() => seen).toEqual(['inactive', 'hidden', 'paused', 7, 'hidden', 'inactive', 'resumed']);
  expect(phone.notifications).toEqual([]);
});

test('a notification starts the closed application, and a reload does not start it so again', async () => {
  phone.open();
  await loadApplication().notifications.show(note);
  phone.close();
  phone.tapNotification(phone.notifications[0].number);
  // The tap belongs to the first page that loads after it; the reload gets null.
  expect(await loadApplication().notifications.getLaunchTap()).toEqual({ id: 7, payload: note.payload });
  expect(await loadApplication().notifications.getLaunchTap()).toBeNull();
});

test('a push message goes to the application only while it runs in front', async () => {
  const push = { data: { message: '{}' }, notification: { title: 'Kelvora', body: 'A new task' } };
  phone.open();
  // The application is open but no page has connected yet, so this one counts as a background
  // event.
  phone.sendPush(push);
  const application = loadApplication();
  const received = vi.fn();
  const opened = vi.fn();
  application.push.messages.listen(received);
  application.push.openedMessages.listen(opened);
  phone.sendPush(push);
  await expect.poll(() => received).toHaveBeenCalledWith(push);
  phone.pressHome();
  phone.sendPush(push);
  // The first and the third push; the second went to the running page.
  expect(phone.backgroundEvents.map((each) => each.push)).toEqual([push, push]);
  phone.tapNotification(phone.notifications[0].number);
  await expect.poll(() => opened).toHaveBeenCalledWith(push);
  expect(received).toHaveBeenCalledTimes(1);
});

test('who refuses a permission twice is not asked again', async () => {
  phone.setPermission('camera', 'ask');
  phone.open();
  const { permissions } = loadApplication();
  expect(await permissions.check('camera')).toBe('denied');
  for (const status of ['denied', 'permanentlyDenied']) {
    // Not awaited yet: it settles only once the prompt below is answered.
    const answer = permissions.request('camera');
    await expect.poll(() => phone.prompt).toEqual({ kind: 'permission', permission: 'camera' });
    phone.answerPrompt(false);
    expect(await answer).toBe(status);
  }
  // Nobody answers a prompt here, so the request would hang if the phone asked a third time.
  expect(await permissions.request('camera')).toBe('permanentlyDenied');
});

test('back goes to the application while a screen lies on another, then to the home screen', async () => {
  phone.open();
  const application = loadApplication();
  const onBack = vi.fn();
  application.back.onBack(onBack);
  application.back.setDepth(2);
  // Messages on one port keep their order: once this later call is answered, the phone knows the
  // depth set before it.
  await application.ringtone.stop();
  phone.pressBack();
  await expect.poll(() => onBack).toHaveBeenCalledTimes(1);
  expect(phone.place).toBe('application');
  application.back.setDepth(1);
  await application.ringtone.stop();
  phone.pressBack();
  expect(phone.place).toBe('home');
});

test('after all data were deleted, the next page alone is told to empty its stores', () => {
  phone.open();
  expect(loadApplication().isEmptied).toBe(false);
  phone.deleteAllData();
  expect(loadApplication().isEmptied).toBe(true);
  expect(loadApplication().isEmptied).toBe(false);
});

const at = { service: 'service', characteristic: 'value' };

class Thermometer extends EmulatedDevice<'temperature'> {
  name = 'Thermometer';
  reading = { temperature: 36 };
  readonly units = { temperature: '°C' };
  protected readonly services = [gattService('service', { value: ['write', 'notify'], another: ['notify'] })];
  /**
   * Also notifies on a second characteristic, whose 9 must not show up among the values of a
   * subscription to the first.
   */
  protected override async tellReading() {
    await this.notify(at, [this.reading.temperature]);
    await this.notify({ ...at, characteristic: 'another' }, [9]);
  }
}

test('the application finds a device, talks to it and sees its connection break', async () => {
  const device = new Thermometer('AA:BB:CC:00:11:22');
  shelf.add(device);
  // The device is out of reach until it measures.
  device.measure();
  phone.open();
  const { bluetooth } = loadApplication();
  const found = new Promise((resolve) => bluetooth.sightings.listen(resolve));
  await bluetooth.startScan({ timeoutMs: 10_000 });
  expect(await found).toEqual([{ device: { remoteId: device.remoteId, name: 'Thermometer' }, rssi: -55 }]);
  await bluetooth.stopScan();

  await bluetooth.connect(device.remoteId, { timeoutMs: 1000 });
  const values: number[][] = [];
  const stop = await bluetooth.subscribe(device.remoteId, at, (bytes) => values.push([...bytes]));
  await bluetooth.write(device.remoteId, at, new Uint8Array([5]), true);
  await expect.poll(() => values).toEqual([[36]]);
  device.measure({ temperature: 38 });
  await expect.poll(() => values).toEqual([[36], [38]]);
  await stop();
  // Comes after the end of the subscription; the last check of `values` shows that 37 was not
  // passed on.
  device.measure({ temperature: 37 });
  expect(device.written).toEqual([[5]]);

  // Keeps the next write under way long enough for the link to break beneath it.
  device.change({ delayMs: 60_000 });
  const pending = bluetooth.write(device.remoteId, at, new Uint8Array([6]), true);
  // Waits until the write has reached the device; switched off earlier, it might not have begun.
  await expect.poll(() => device.written).toEqual([[5], [6]]);
  const state = bluetooth.linkState(device.remoteId);
  expect(state.value).toBe('connected');
  phone.change({ isBluetoothOn: false });
  await expect(pending).rejects.toThrow('ended');
  // The link's end comes as an event of its own, not with the failed write.
  await state.until((link) => link === 'disconnected');
  expect(device.isConnected).toBe(false);
  expect(values).toEqual([[36], [38]]);
  await expect(bluetooth.startScan({ timeoutMs: 1000 })).rejects.toThrow('Bluetooth');
});

test('a device out of reach is waited for until the time is over', async () => {
  const device = new Thermometer('AA:BB:CC:00:11:22');
  shelf.add(device);
  phone.open();
  const { bluetooth } = loadApplication();
  await expect(bluetooth.connect(device.remoteId, { timeoutMs: 20 })).rejects.toThrow('20 ms');
  // Starts while the device is still out of reach; the measurement then brings it in before the 2
  // seconds are over.
  const later = bluetooth.connect(device.remoteId, { timeoutMs: 2000 });
  device.measure();
  await later;
  expect(device.isConnected).toBe(true);
});

test('the application reads a night with its stages, once its owner allows that', async () => {
  phone.health.sleep();
  const { healthConnect } = loadApplication();
  const [measurementType, now] = ['SleepSessionRecord', Date.now()];
  // The minute on either side of now takes in the end of the night that was just added.
  const readNight = () =>
    healthConnect.readMeasurements({ measurementType, dateStart: now - 60_000, dateEnd: now + 60_000 });
  await expect(readNight()).rejects.toThrow('may not be read');
  await healthConnect.setPermissionsList({ permissions: [measurementType] });
  expect(await healthConnect.requestPermission()).toBe(true);
  const types = (await readNight())?.map(({ type }) => type);
  // One session and the six entries of the night: the stages come along although only the session
  // type was asked for and allowed.
  expect(types).toEqual([measurementType, ...Array(6).fill('SleepStageRecord')]);
});

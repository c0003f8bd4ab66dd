import { expect, onTestFinished, test, vi } from 'vitest';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { ConfigHolder } from './config_holder';

test('a phone that has no room left still knows its server', async () => {
  const phone = testPlatform();
  installPlatform(phone);
  await ConfigHolder.updateApiUrl('https://rosewood.example', { withVerification: false });

  const restarted = phone.restart();
  restarted.preferences.set = () => Promise.reject(new Error('The disk is full'));
  installPlatform(restarted);
  ConfigHolder.currentConfig = { ...ConfigHolder.currentConfig, apiUrl: '' };
  await ConfigHolder.initialize();
  expect(ConfigHolder.apiUrl).toBe('https://rosewood.example');
});

test('a first start without the host offers the real servers as soon as it answers', async () => {
  const instances = [{ name: 'Rosewood', url: 'https://rosewood.example' }];
  const phone = testPlatform({ remoteConfig: { instances: JSON.stringify(instances) } });
  installPlatform(phone);
  phone.setNetwork('none');
  const aMinuteAgo = vi.spyOn(performance, 'now').mockReturnValue(-60_000);
  await ConfigHolder.initialize();
  aMinuteAgo.mockRestore();
  expect(ConfigHolder.currentConfig.instances).not.toMatchObject(instances);
  phone.setNetwork('wifi');
  await ConfigHolder.renewOperatorsSettings();
  expect(ConfigHolder.currentConfig.instances).toMatchObject(instances);
});

test('a host that does not answer holds nobody up who has been here before', async () => {
  const instances = [{ name: 'Rosewood', url: 'https://rosewood.example' }];
  const phone = testPlatform({ remoteConfig: { instances: JSON.stringify(instances) } });
  installPlatform(phone);
  await ConfigHolder.initialize();

  const restarted = phone.restart();
  restarted.remoteConfig.fetchAndActivate = () => new Promise(() => {});
  installPlatform(restarted);
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const isReady = vi.fn();
  void ConfigHolder.initialize().then(isReady);
  await vi.advanceTimersByTimeAsync(2000);
  expect(isReady).toHaveBeenCalled();
  expect(ConfigHolder.currentConfig.instances).toMatchObject(instances);
});

import { beforeEach, expect, test } from 'vitest';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { installPlatform, platform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import * as Utils from '@/utils/utils';
import { EnvironmentController } from './environment.controller';

const names = ['qa Rosewood', 'Alderbrook', 'Birchfield'];

beforeEach(async () => {
  installPlatform(testPlatform({ flavor: 'prod' }));
  await ConfigHolder.initialize();
});

test('a test instance is offered behind the advanced settings only, and the choice stays the same', () => {
  const controller = new EnvironmentController(names, 'Birchfield');
  expect(controller.visibleNames).toEqual(['Alderbrook', 'Birchfield']);
  controller.toggleAdvancedSettings();
  expect(controller.visibleNames).toEqual(names);
  expect(controller.confirm()).toBe('Birchfield');
});

test('a hidden instance gives way to the first one that is offered', () => {
  expect(new EnvironmentController(names, 'qa Rosewood').confirm()).toBe('Alderbrook');
});

test('closing the advanced settings switches the proxy off, and an incomplete one changes nothing', async () => {
  const stored = { isEnabled: true, ip: '10.0.0.7', port: '8080' };
  await Utils.setProxy(stored);
  await Utils.setEnvironmentAdvancedSettingsState(true);

  const incomplete = new EnvironmentController(names, '');
  expect(incomplete.showAdvancedSettings).toBe(true);
  incomplete.changeProxy({ port: '' });
  incomplete.confirm();
  expect(Utils.getProxy()).toEqual(stored);

  const closed = new EnvironmentController(names, '');
  closed.toggleAdvancedSettings();
  closed.confirm();
  await expect.poll(Utils.getProxy).toEqual({ ...stored, isEnabled: false });
  expect(platform.preferences.get('isEnvironmentAdvancedSettingsEnabled')).toBe(false);
});

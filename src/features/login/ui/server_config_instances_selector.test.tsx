import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { defaultInstances } from '@/core/configuration/default_instances';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { showDialog } from '@/core/testing/show_dialog';
import { LoginController } from '../domain/login.controller';
import { ServerConfigInstancesSelector } from './server_config_instances_selector';

test.each([
  ['a first start', ''],
  ['a start whose server instance is no longer offered', 'https://closed.example'],
])('%s asks for one until it is chosen', async (_, stored) => {
  const phone = await showDialog(null);
  await phone.preferences.set('selectedInstanceUrlKey', stored);
  getIt(LoginController).selectedInstance = undefined;
  await ConfigHolder.initialize();
  void rootNavigator.showDialog(() => <ServerConfigInstancesSelector />);

  const wheel = page.getByRole('listbox');
  await expect.element(wheel).toBeVisible();
  phone.pressBack();
  await userEvent.click(document.body, { position: { x: 100, y: 50 } });
  await expect.element(wheel).toBeVisible();

  (wheel.element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowDown}');
  await page.getByRole('button', { name: 'OK' }).click();
  const [, second] = defaultInstances;
  await expect.element(page.getByRole('button', { name: second.name })).toBeVisible();
  expect(ConfigHolder.apiUrl).toBe(second.url);
});

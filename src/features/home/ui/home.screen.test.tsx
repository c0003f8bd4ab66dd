import { expect, test } from 'vitest';
import { page as browser } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import '@/app.css';
import { ViewState } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { rootNavigator } from '@/core/navigation/navigator';
import { NavigatorView } from '@/core/navigation/navigator_view';
import { sessionManager } from '@/core/session/session_manager';
import { TaskController } from '@/features/tasks/domain/task.controller';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { page } from './home.screen';
import { tabLooks } from './home_menu';

test('a tab that can’t be drawn leaves the others of use, and is loaded anew to try again', async () => {
  installPlatform(testPlatform());
  await translator.init(supportedLanguages.en);
  sessionManager.credentials = sessionManager.credentials.copyWith({ username: 'anna', profile: 'USR' });
  const tasks = getIt(TaskController);
  await expect.poll(() => tasks.viewState).not.toBe(ViewState.busy);
  let isDamaged = true;
  tabLooks.tasks!.Body = () => {
    if (isDamaged) throw new Error('A record is damaged');
    return <p>Ramipril</p>;
  };
  rootNavigator.start(async () => page(), '/home_screen');
  await render(<NavigatorView />);
  const tab = (name: string) => browser.getByRole('tab', { name });
  const retry = browser.getByRole('button', { name: 'Try again' });

  await tab('Tasks').click();
  await expect.element(retry).toBeVisible();
  await tab('Notifications').click();
  await expect.element(browser.getByRole('heading', { name: 'Notifications' })).toBeVisible();
  await tab('Tasks').click();
  const states = new Set<ViewState>();
  tasks.addListener(() => states.add(tasks.viewState));
  isDamaged = false;
  await retry.click();
  await expect.element(browser.getByText('Ramipril')).toBeVisible();
  expect(states).toContain(ViewState.busy);
});

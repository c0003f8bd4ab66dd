import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import { showDialog } from '@/core/testing/show_dialog';
import { TasksRepository } from '@/features/tasks/data/tasks.repository';
import { HomeScreenController } from '../domain/home_screen.controller';
import { EndDrawer } from './end_drawer';

const ask = page.getByRole('button', { name: 'Ask for an appointment' });
const close = page.getByRole('button', { name: 'Close' });
const promise = page.getByText('Your care team will contact you.');

function signIn(username: string) {
  sessionManager.credentials = sessionManager.credentials.copyWith({ username, profile: 'USR' });
}

test('an appointment that is being asked for isn’t asked for again, and only who has asked reads the answer', async () => {
  let answer = (_hasArrived: boolean) => {};
  const request = () => new Promise<boolean>((resolve) => (answer = resolve));
  vi.spyOn(getIt(TasksRepository), 'requestAppointmentCall').mockImplementation(request);
  await showDialog(<p>Today</p>);
  await connectivityManager.init();
  await ConfigHolder.updateApiUrl('https://care.example/tarnelo', { withVerification: false });
  signIn('anna');
  const controller = new HomeScreenController();
  const open = () => void rootNavigator.showDialog(() => <EndDrawer controller={controller} />);
  open();
  await ask.click();
  signIn('oscar');
  answer(true);
  await expect.element(ask).not.toBeInTheDocument();
  expect(promise.query()).toBeNull();

  open();
  await ask.click();
  await close.click();
  open();
  await expect.element(ask).toBeDisabled();
  answer(true);
  await expect.element(promise).toBeVisible();
});

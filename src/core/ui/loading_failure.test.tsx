import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { connectivityManager } from '../connectivity/connectivity_manager';
import { showDialog } from '../testing/show_dialog';
import { LoadingFailure } from './loading_failure';

test('what could not be loaded is tried again when the network returns', async () => {
  const onRetry = vi.fn();
  const phone = await showDialog(<LoadingFailure onRetry={onRetry} />);
  connectivityManager.init();
  await expect.element(page.getByText('Try again', { exact: true })).toBeVisible();
  phone.setNetwork('none');
  await expect.element(page.getByText('No connection')).toBeVisible();
  expect(onRetry).not.toHaveBeenCalled();
  phone.setNetwork('mobile');
  await expect.poll(() => onRetry.mock.calls.length).toBe(1);
});

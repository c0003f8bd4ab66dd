import { addHours } from 'date-fns';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { showDialog } from '@/core/testing/show_dialog';
import { RecommendInsulinDialog } from './recommend_insulin.dialog';

afterEach(() => vi.useRealTimers());

test('the dose of last evening is not offered in the morning', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const phone = await showDialog(<RecommendInsulinDialog units={6} earlierDose={null} />);
  const dose = page.getByText('6 units');
  await expect.element(dose).toBeVisible();
  phone.setLifecycle('paused');
  vi.setSystemTime(addHours(new Date(), 10));
  phone.setLifecycle('resumed');
  await expect.element(page.getByText('This needs a new glucose reading.')).toBeVisible();
  await expect.element(dose).not.toBeInTheDocument();
});

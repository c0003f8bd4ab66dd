import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import '@/app.css';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { rootNavigator } from './navigator';
import { NavigatorView } from './navigator_view';

const question = () => (
  <div className="absolute inset-x-0 bottom-0 bg-white">
    <h2>Sure?</h2>
    <button type="button" onClick={() => rootNavigator.showDialog(() => <h2>Really?</h2>)}>
      Yes
    </button>
  </div>
);

const List = () => (
  <main>
    <button type="button">Read</button>
    <button type="button" onClick={() => rootNavigator.showDialog(question)}>
      Delete
    </button>
  </main>
);

test('back closes the dialog on top first, and the focus returns to where it was', async () => {
  const phone = testPlatform();
  installPlatform(phone);
  rootNavigator.start(async () => ({ Screen: List }), '/home_screen');
  await render(<NavigatorView />);
  const dialog = (name: string) => page.getByRole('dialog', { name });
  const opener = page.getByRole('button', { name: 'Delete' });

  // The second tap of a trembling hand does not close again what the first has opened.
  await opener.dblClick();
  await expect.element(dialog('Sure?')).toBeVisible();
  await userEvent.tab();
  await expect.element(page.getByRole('button', { name: 'Yes' })).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await expect.element(dialog('Really?')).toHaveFocus();

  phone.pressBack();
  await expect.element(dialog('Really?')).not.toBeInTheDocument();
  await expect.element(page.getByRole('button', { name: 'Yes' })).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(dialog('Sure?')).not.toBeInTheDocument();
  await expect.element(opener).toHaveFocus();
});

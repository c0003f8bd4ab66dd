import { expect, test } from 'vitest';
import { cdp, type Locator, page, userEvent } from 'vitest/browser';
import { sessionManager } from '@/core/session/session_manager';
import { showDialog } from '@/core/testing/show_dialog';
import { ConfirmPatternDialog } from './confirm_pattern.dialog';
import { ConfirmPinDialog } from './confirm_pin.dialog';

const button = (name: string) => page.getByRole('button', { name, exact: true });
const heading = (name: string) => page.getByRole('heading', { name });

/** A finger goes down on the first place, over the others, and up again; each lies a little beside its button. */
async function drag(...places: [Locator, x: number, y: number][]) {
  // What comes in can't be pressed yet.
  await Promise.all(document.getAnimations().map(({ finished }) => finished));
  // The page under test is shown smaller when the window is too low for it.
  const scale = window.frameElement!.getBoundingClientRect().width / window.innerWidth;
  const points = places.map(([place, x, y]) => {
    const { left, top, width, height } = place.element().getBoundingClientRect();
    return { x: (left + width / 2 + x) * scale, y: (top + height / 2 + y) * scale };
  });
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: typeof points) =>
    cdp().send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', [points[0]]);
  for (const point of points) await touch('touchMove', [point]);
  await touch('touchEnd', []);
}

test('a pattern can be put together by the keyboard', async () => {
  await showDialog(<ConfirmPatternDialog />);
  const press = async (...names: string[]) => {
    for (const name of names) {
      (button(name).element() as HTMLElement).focus();
      await userEvent.keyboard('{Enter}');
    }
  };
  await press('Dot 3', 'Dot 7', 'Done');
  await expect.element(heading('Confirm with your pattern')).toBeVisible();
  await press('Dot 3', 'Dot 8', 'Done');
  await expect.element(page.getByRole('alert')).toHaveTextContent("That's not the same pattern.");
});

test('a finger that slips off a key has typed all the same, and the keyboard types too', async () => {
  await showDialog(<ConfirmPinDialog />);
  await expect.element(button('5')).toBeVisible();
  await drag([button('5'), 0, 0], [button('5'), 0, 60]);
  await expect.element(page.getByRole('status')).toHaveTextContent('1 of 4 digits');
  await userEvent.keyboard('12{Backspace}');
  await expect.element(page.getByRole('status')).toHaveTextContent('2 of 4 digits');
});

test('a trembling finger draws the same pattern twice', async () => {
  await showDialog(<ConfirmPatternDialog />);
  await expect.element(heading('Draw a pattern across the dots')).toBeVisible();
  await drag([button('Dot 1'), -30, 20], [button('Dot 2'), 5, -20], [button('Dot 6'), 10, 15]);
  await expect.element(heading('Confirm with your pattern')).toBeVisible();
  await drag([button('Dot 1'), 10, 5], [button('Dot 2'), -12, 18], [button('Dot 6'), 20, -8]);
  await expect.element(page.getByText('your pattern is all you need')).toBeVisible();
  expect(sessionManager).toMatchObject({ patternEnabled: true, pattern: [0, 1, 5] });
});

/*
 * Renders real elements in a browser page to check that getSize and the size classes agree in
 * pixels, and that both hold still while a keyboard takes part of the window. Both depend on the
 * page's styles, getSize through the --unit property.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import '@/app.css';
import { keepSizesWhileTyping } from '@/platform/screen/keep_sizes_while_typing';
import { BuildContextExtensions } from './build_context_extensions';

// 360 wide gives 16, so 411 gives 16 × 411 / 360 = 18.27. On its side the short edge counts; the
// tablet gets less than the 35.56 of its width.
test.each([
  ['the phone of the design', 360, 800, 16],
  ['a wider phone', 411, 800, 18.27],
  ['a phone on its side', 800, 360, 16],
  ['the largest phone', 550, 900, 24.44],
  ['a tablet', 800, 1200, 23.7],
])('a drawing on %s has the size that a class gives', async (_, width, height, expected) => {
  await page.viewport(width, height);
  const screen = await render(<p className="text-16">Size</p>);
  const { fontSize } = getComputedStyle(screen.getByText('Size').element());
  expect(BuildContextExtensions.getSize(16)).toBeCloseTo(expected, 1);
  expect(Number.parseFloat(fontSize)).toBeCloseTo(BuildContextExtensions.getSize(16), 1);
});

test.each([
  ['a phone', 360, 800, 300, 16],
  ['a tablet', 800, 1100, 500, 23.7],
])('while the keyboard covers %s, everything keeps its size', async (_, width, height, rest, expected) => {
  await page.viewport(width, height);
  // Registered at once, so that it is undone even when an expectation fails.
  onTestFinished(keepSizesWhileTyping());
  const screen = await render(<input className="h-100 text-16 landscape:h-50" />);
  const field = screen.getByRole('textbox').element() as HTMLElement;
  const sizes = () => {
    const { fontSize, height } = getComputedStyle(field);
    return [BuildContextExtensions.getSize(16), fontSize, height].map((size) =>
      Math.round(Number.parseFloat(`${size}`)),
    );
  };
  const usual = sizes();
  expect(usual[0]).toBe(Math.round(expected));
  field.focus();
  await page.viewport(width, rest);
  expect(sizes()).toEqual(usual);
  field.blur();
  await page.viewport(width, height);
  // The field loses focus before the window grows back, and neither step may change a size.
  expect(sizes()).toEqual(usual);
  // Now it is the window that has another shape.
  await page.viewport(width, rest);
  await expect.poll(sizes).not.toEqual(usual);
});

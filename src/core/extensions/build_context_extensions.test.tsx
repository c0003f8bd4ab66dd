import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import '@/app.css';
import { BuildContextExtensions } from './build_context_extensions';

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

import { expect, test } from 'vitest';
import { axisLabel, axisSteps } from './chart_scale';

test.each([
  [76, 126, [80, 90, 100, 110, 120]],
  [34, 39, [34, 35, 36, 37, 38, 39]],
  [0, 1, [0, 1]],
  [3000, 12600, [4000, 6000, 8000, 10000, 12000]],
])('an axis from %i to %i is labelled with round numbers', (min, max, steps) => {
  expect(axisSteps({ min, max })).toEqual(steps);
});

test('thousands are written short', () => {
  expect([12600, 10000, 9999, 72.5].map((value) => axisLabel(value))).toEqual(['13k', '10k', '9999', '72']);
  expect([9800, 11500, 12000].map((value) => axisLabel(value, 500))).toEqual(['9800', '11.5k', '12.0k']);
});

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AppColors } from '@/resources/app_colors';
import * as Utils from './utils';

test.each([
  ['Ærø', 'Æro'],
  ['Ýður', 'Ýeur'],
  ['Ñandú', 'Nandu'],
  ['CORAÇÃO', 'CORACAO'],
])('a search finds %s as %s', (text, plain) => {
  expect(Utils.removeDiacritics(text)).toBe(plain);
});

test('a state out of range is critical', () => {
  expect([0, 1, 2, 5].map(Utils.getColorByState)).toEqual([
    AppColors.goodGreen,
    AppColors.alertYellow,
    AppColors.errorRed,
    AppColors.errorRed,
  ]);
});

test.each([
  [AppColors.mainBlue30, '#B2E1EAFF'],
  [AppColors.mainBlue, AppColors.mainBlue.css],
  [AppColors.mainBlue.withOpacity(0), '#FFFFFFFF'],
])('a translucent colour over white', (color, css) => {
  expect(Utils.getEquivalentColorWithoutOpacity(color).css).toBe(css);
});

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('waiting ends with its reason, or with the time', async () => {
  let busy = true;
  const ended: string[] = [];
  void Utils.waitWhile(() => busy, 5000).then(() => ended.push('no longer busy'));
  void Utils.waitWhile(() => true, 1000).then(() => ended.push('out of time'));
  await vi.advanceTimersByTimeAsync(1050);
  expect(ended).toEqual([]);
  await vi.advanceTimersByTimeAsync(50);
  expect(ended).toEqual(['out of time']);
  busy = false;
  await vi.advanceTimersByTimeAsync(100);
  expect(ended).toEqual(['out of time', 'no longer busy']);
});

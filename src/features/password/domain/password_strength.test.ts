import { expect, test } from 'vitest';
import { calculate, checkStrengthRequirements } from './password_strength';

test.each([
  ['', 1, null],
  ['é', 8, 'weak'],
  [' ', 1, 'medium'],
  ['daffodil', 12, 'weak'],
  ['daffodi1', 12, 'medium'],
  ['daffodi1', 8, 'strong'],
  ['Daffodi1', 8, 'strongest'],
  ['Daffod-1', 9, 'strongest'],
  ['Daffod-1', 8, 'secure'],
  ['Daffod 1', 8, 'secure'],
])('"%s" where %i characters are wanted: %s', (password, minimumLength, level) => {
  expect(calculate(checkStrengthRequirements(password, minimumLength))).toBe(level);
});

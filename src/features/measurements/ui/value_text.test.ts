import { expect, test } from 'vitest';
import { valuesText } from './value_text';

test.each([
  ['WGT', ['70.30681765203'], '70.31'],
  ['SPO', ['96.5999984741211'], '96.6'],
  ['BLP', ['128.0', '82.0'], '128/82'],
  ['SC', ['123456.0'], '123456'],
  ['HBR', ['70.80327868852459'], '71'],
  ['GLC', ['Lo'], 'Lo'],
])('a value of %s is written with the decimals that can be read', (group, values, expected) => {
  expect(valuesText(values, group)).toBe(expected);
});

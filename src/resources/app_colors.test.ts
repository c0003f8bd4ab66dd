import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { AppColors, HexColor } from './app_colors';

test.each(['#e43434', 'E43434', '#FFE43434'])('%s is the red of errors', (hexText) => {
  expect(new HexColor(hexText)).toEqual(AppColors.errorRed);
});

test.each([
  ['mainBlue10', '#009EBB1A'],
  ['mainBlue30', '#009EBB4D'],
  ['mainBlue70', '#009EBBB3'],
  ['darkBlue5', '#00445E0D'],
  ['errorRed75', '#E43434BF'],
  ['alertYellow60', '#F0A13299'],
  ['white95', '#FFFFFFF2'],
  ['altBlack10', '#001D3420'],
] as const)('%s is %s to a style sheet', (name, css) => {
  expect(AppColors[name].css).toBe(css);
});

test('the classes of the theme name the same colours', () => {
  const theme = readFileSync('src/app.css', 'utf8');
  const opaque = Object.entries(AppColors).filter(([, color]) => color.alpha === 255);
  for (const [name, color] of opaque) {
    const variable = `--color-${name.replace(/[A-Z]/g, (capital) => `-${capital.toLowerCase()}`)}`;
    expect(theme).toContain(`${variable}: ${color.css.slice(0, 7).toLowerCase()};`);
  }
});

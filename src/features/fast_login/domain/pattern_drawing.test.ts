import { expect, test } from 'vitest';
import { gridDots, PatternDrawing, type Point } from './pattern_drawing';

const beside = (dot: number, x: number, y: number): Point => ({
  x: gridDots[dot].x + x,
  y: gridDots[dot].y + y,
});

test.each<[string, Point[], number[]]>([
  [
    'a quick finger skips no dot on its way',
    [beside(0, 0, 0), beside(2, 0, 0), beside(8, 0, 0)],
    [0, 1, 2, 5, 8],
  ],
  [
    'a trembling line takes in what it passes near',
    [beside(0, -30, 35), beside(4, 18, -15), beside(8, -20, 10)],
    [0, 4, 8],
  ],
  ['a line between two dots takes in neither', [beside(0, 0, 0), beside(5, 0, 0)], [0, 5]],
  ['a dot counts once', [beside(4, 0, 0), beside(3, 0, 0), beside(5, 0, 0)], [4, 3, 5]],
  [
    'a finger that wanders off still ends its drawing',
    [beside(6, 0, 0), beside(7, 0, 0), beside(7, 0, 90)],
    [6, 7],
  ],
])('%s', (_, [first, ...others], expected) => {
  const drawing = new PatternDrawing();
  drawing.start(first);
  for (const point of others) drawing.moveTo(point);
  expect(drawing.finish()).toEqual(expected);
});

test('a drawing put together dot by dot begins anew after the last was done', () => {
  const drawing = new PatternDrawing();
  for (const dot of [3, 4, 4]) drawing.add(dot);
  expect(drawing.finish()).toEqual([3, 4]);
  drawing.add(0);
  expect(drawing.finish()).toEqual([0]);
});

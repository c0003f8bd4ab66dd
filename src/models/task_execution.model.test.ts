/*
 * Places a fake clock around one occurrence and checks whether it is early, ready or late. The
 * hours added on both sides depend on the category: none for "1", two for "2", "4" and "5", twelve
 * for "3" and unknown codes.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { TaskExecutionModel } from './task_execution.model';
import { taskExecutionJson } from './testing/task_json';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const [early, ready, between, late] = ['early', 'ready', 'between', 'late'];

test.each([
  ['1', '10:00:00', early],
  ['1', '10:00:01', ready],
  ['1', '10:30:00', between],
  ['1', '10:30:01', late],
  ['2', '08:00:01', ready],
  ['2', '12:29:59', ready],
  ['2', '12:30:01', late],
  ['4', '07:59:59', early],
  ['5', '12:29:59', ready],
  ['3', '22:29:59', ready],
  ['7', '22:30:01', late],
])('a task of category %s from 10:00 to 10:30 is at %s: %s', (category, time, expected) => {
  vi.setSystemTime(new Date(`2026-03-07T${time}`));
  const times = { begin: '2026-03-07T10:00:00', end: '2026-03-07T10:30:00' };
  const execution = TaskExecutionModel.fromJson(taskExecutionJson({}, { category, ...times }));
  const isReady = execution.isReadyToExecute();
  const isLate = execution.isToBeJustify();
  // Both model comparisons are strict, so at 10:30:00 sharp a measurement is neither ready nor
  // late: that is `between`.
  const found = isReady ? ready : isLate ? late : new Date() < new Date(times.end) ? early : between;
  expect(found).toBe(expected);
});

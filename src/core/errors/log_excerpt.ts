import { isBorder } from './log_borders';

const automaticLines = 1000;
const manualLines = 1000;
const searchStep = 100;
/** What led to an error began before the person noticed it. */
const leadMs = 30 * 60 * 1000;

const stamp = /\b\d{4}-\d{2}-\d{2}T\d{2}:\d{2}:\d{2}\.\d+\b/;

/** Null for lines that continue an entry, such as those of a stack trace. */
function timeOf(line: string): number | null {
  const found = stamp.exec(line);
  return found && new Date(found[0]).getTime();
}

const linesOf = (text: string) => text.replace(/\n$/, '').split('\n');

/**
 * What the log says of whoever uses this phone now, at the server that is chosen now. The log comes in parts, the last
 * one first; no more of them are read than are needed.
 */
async function readLines(log: AsyncIterable<string>, isEnough: (lines: readonly string[]) => boolean) {
  let lines: string[] = [];
  for await (const part of log) {
    const earlier = linesOf(part);
    const border = earlier.findLastIndex(isBorder);
    lines = [...earlier.slice(Math.max(0, border)), ...lines];
    if (border >= 0 || isEnough(lines)) break;
  }
  return lines;
}

const lastLines = (lines: readonly string[], count: number) => lines.slice(Math.max(0, lines.length - count));

export async function excerptOfLength(log: AsyncIterable<string>, count = automaticLines) {
  const lines = await readLines(log, ({ length }) => length >= count);
  return lastLines(lines, count).join('\n');
}

/** The end of the log, as far back as the error reaches, roughly. */
export async function excerptSince(log: AsyncIterable<string>, errorTime: Date) {
  const cutOff = errorTime.getTime() - leadMs;
  const isBefore = (line: string) => (timeOf(line) ?? Number.POSITIVE_INFINITY) <= cutOff;
  const startOf = (lines: readonly string[]) => {
    const start = Math.max(0, lines.length - manualLines);
    if (isBefore(lines[start])) return start;
    for (let index = start - 1; index >= 0; index -= searchStep) if (isBefore(lines[index])) return index;
    return undefined;
  };
  const reachesBack = (lines: readonly string[]) =>
    lines.length >= manualLines && startOf(lines) !== undefined;
  const lines = await readLines(log, reachesBack);
  const start = startOf(lines);
  return (start === undefined ? lastLines(lines, manualLines) : lines.slice(start)).join('\n');
}

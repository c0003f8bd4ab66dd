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

/** What the log says of whoever uses this phone now, at the server that is chosen now. */
function linesOf(log: string) {
  const lines = log.replace(/\n$/, '').split('\n');
  return lines.slice(Math.max(0, lines.findLastIndex(isBorder)));
}

const lastLines = (lines: readonly string[], count: number) => lines.slice(Math.max(0, lines.length - count));

export const excerptOfLength = (log: string, count = automaticLines) =>
  lastLines(linesOf(log), count).join('\n');

/** The end of the log, as far back as the error reaches, roughly. */
export function excerptSince(log: string, errorTime: Date) {
  const lines = linesOf(log);
  const candidate = lastLines(lines, manualLines);
  const cutOff = errorTime.getTime() - leadMs;
  const isBefore = (line: string) => (timeOf(line) ?? Number.POSITIVE_INFINITY) <= cutOff;
  if (isBefore(candidate[0])) return candidate.join('\n');
  for (let index = lines.length - candidate.length - 1; index >= 0; index -= searchStep) {
    if (isBefore(lines[index])) return lines.slice(index).join('\n');
  }
  return candidate.join('\n');
}

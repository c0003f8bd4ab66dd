import { max, min, subDays } from 'date-fns';

const dayMs = 86_400_000;
const longestDays = 7;
/** The server's clock may be ahead of the phone's. */
const clockToleranceMs = 10 * 60_000;

export const aWeekBefore = (now: Date) => new Date(now.getTime() - longestDays * dayMs);

/**
 * From when on a health store is read: since the server last received something from there, but never further back
 * than a week.
 */
export function importWindowStart(lastUpload: Date | undefined, now: Date): Date {
  const aWeekAgo = aWeekBefore(now);
  if (!lastUpload) return aWeekAgo;
  const passedMs = now.getTime() - lastUpload.getTime();
  if (Math.trunc(passedMs / dayMs) > longestDays || passedMs < -clockToleranceMs) return aWeekAgo;
  return new Date(Math.min(lastUpload.getTime() + 1000, now.getTime()));
}

/** A watch or a scale can hand over a day later what it has measured. */
export const includingLate = (start: Date, now: Date) =>
  min([start, max([aWeekBefore(now), subDays(start, 1)])]);

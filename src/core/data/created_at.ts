import type { DatabaseSession } from '@/platform/database/database';

// A stamp is local time without a zone, down to the microsecond: "2024-03-05T08:15:30.123456". Counting in
// it as if it were UTC keeps the phone's time zone, and its changes, out of the arithmetic.
const microsOf = (stamp: string) =>
  Date.parse(`${stamp.slice(0, 23)}Z`) * 1000 + Number(stamp.slice(23).padEnd(3, '0'));

const stampOf = (micros: number) =>
  new Date(Math.floor(micros / 1000)).toISOString().slice(0, 23) + String(micros % 1000).padStart(3, '0');

const localMicrosOf = (time: Date) => (time.getTime() - time.getTimezoneOffset() * 60_000) * 1000;

/** The key that a measurement stored at this moment would have. */
export const createdAtOf = (time: Date) => stampOf(localMicrosOf(time));

/**
 * The key of the next measurement: the present time, or just after the newest key that is stored. The clock
 * counts only milliseconds, and it can be set back.
 */
export function nextCreatedAt(session: DatabaseSession, now = new Date()): string {
  const localNow = localMicrosOf(now);
  const [{ newest }] = session.query('SELECT max(created_at) AS newest FROM measurement_data');
  return stampOf(newest === null ? localNow : Math.max(localNow, microsOf(String(newest)) + 1));
}

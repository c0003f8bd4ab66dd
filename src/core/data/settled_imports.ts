import { subDays } from 'date-fns';
import { ConfigHolder } from '@/core/configuration/config_holder';
import type { DatabaseSession } from '@/platform/database/database';

/** Older ones are never asked for again. */
const daysKept = 10;

const toTheSecond = (time: Date) => time.toISOString().slice(0, 19);

/** The same wherever the phone has travelled since. */
export const momentAndKind = (time: Date, kind: string) => `${toTheSecond(time)} ${kind}`;

/**
 * What the phone's health stores hold and need not be offered again, since it was sent or isn't wanted: each by its
 * moment and kind, for one patient of the server that is chosen now.
 */
export const SettledImports = {
  find(session: DatabaseSession, patientId: number): ReadonlySet<string> {
    const rows = session.query('SELECT moment FROM settled_import WHERE user_id = ? AND api_url = ?', [
      patientId,
      ConfigHolder.apiUrl,
    ]);
    return new Set(rows.map(({ moment }) => String(moment)));
  },

  add(session: DatabaseSession, patientId: number, moments: readonly string[]) {
    if (moments.length === 0) return;
    session.run('DELETE FROM settled_import WHERE moment < ?', [toTheSecond(subDays(new Date(), daysKept))]);
    for (const moment of moments) {
      session.run('INSERT OR IGNORE INTO settled_import (user_id, api_url, moment) VALUES (?, ?, ?)', [
        patientId,
        ConfigHolder.apiUrl,
        moment,
      ]);
    }
  },
};

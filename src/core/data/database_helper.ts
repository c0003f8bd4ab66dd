import type { Database, DatabaseSchema, DatabaseSession } from '@/platform/database/database';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';

const schema: DatabaseSchema = {
  version: 2,
  create(session) {
    session.run(`
      CREATE TABLE measurement_data (
        created_at TEXT PRIMARY KEY,
        measurement_json TEXT NOT NULL,
        user_id INTEGER NOT NULL DEFAULT 2
      );
    `);
  },
  // Version 1 had no owner of a measurement.
  upgrade(session) {
    session.run('ALTER TABLE measurement_data ADD COLUMN user_id INTEGER NOT NULL DEFAULT 2');
  },
};

/**
 * What is known of a measurement beside its row. These tables stand beside the schema: a database of the same version
 * may come without them.
 */
const companions = {
  /** For which server it waits, since the same number is somebody else at another server. */
  measurement_server: 'api_url',
  /** The health store that it was imported from. */
  measurement_store: 'store',
};

function addCompanions(session: DatabaseSession) {
  for (const [table, column] of Object.entries(companions)) {
    if (session.query('SELECT name FROM sqlite_master WHERE name = ?', [table]).length > 0) continue;
    session.run(`
      CREATE TABLE ${table} (
        created_at TEXT PRIMARY KEY,
        ${column} TEXT NOT NULL
      );
      CREATE TRIGGER forget_${table} AFTER DELETE ON measurement_data BEGIN
        DELETE FROM ${table} WHERE created_at = OLD.created_at;
      END;
    `);
  }
  // By patient and server: a health store tells the same again, also days later.
  session.run(`
    CREATE TABLE IF NOT EXISTS settled_import (
      user_id INTEGER NOT NULL,
      api_url TEXT NOT NULL,
      moment TEXT NOT NULL,
      PRIMARY KEY (user_id, api_url, moment)
    ) WITHOUT ROWID;
  `);
}

/** Owns the database in which measurements wait until the server has them. */
export class DatabaseHelper {
  private static opened: Promise<Database> | null = null;

  /** Opened at the first access, and again after a close. */
  static get database(): Promise<Database> {
    DatabaseHelper.opened ??= DatabaseHelper._initDB();
    return DatabaseHelper.opened;
  }

  private static async _initDB() {
    try {
      const database = await platform.databases.open('app_database.db', schema);
      await database.transaction(addCompanions);
      return database;
    } catch (error) {
      // The next access tries again.
      DatabaseHelper.opened = null;
      void Utils.logError(`Error initializing database: ${error}`);
      throw error;
    }
  }

  static async closeDatabase() {
    const { opened } = DatabaseHelper;
    if (!opened) return;
    DatabaseHelper.opened = null;
    await (await opened).close();
    void Utils.log('Database connection closed.');
  }
}

import type { Database, DatabaseSchema } from '@/platform/database/database';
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
      return await platform.databases.open('app_database.db', schema);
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

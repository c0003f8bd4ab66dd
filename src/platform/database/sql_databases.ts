import type { Database as SqlFile, SqlJsStatic, Statement } from 'sql.js';
import type { Database, DatabaseSchema, DatabaseSession, Databases, SqlRow, SqlValue } from './database';

/** Where the files of the databases are kept. */
export interface DatabaseFiles {
  /** Runs the work while no other context can touch the file. */
  exclusively<T>(fileName: string, work: () => Promise<T>): Promise<T>;
  /** Answers null when the stored revision is the known one. The revision of a new file is 0. */
  read(fileName: string, knownRevision: number | null): Promise<StoredFile | null>;
  /** On the disk when its promise resolves. `earlier` is what the file held before, null for a new one. */
  write(fileName: string, file: ChangedFile, earlier: Uint8Array | null): Promise<void>;
}

export interface StoredFile {
  revision: number;
  bytes: Uint8Array | null;
}

export interface ChangedFile extends StoredFile {
  bytes: Uint8Array;
}

/** SQLite in memory, a small program that is only loaded when a database is opened. */
async function loadSql(): Promise<SqlJsStatic> {
  const { default: initSqlJs } = await import('sql.js');
  if (import.meta.env.SSR) return initSqlJs();
  const { default: program } = await import('sql.js/dist/sql-wasm-browser.wasm?url');
  return initSqlJs({ locateFile: () => program });
}

let sql: Promise<SqlJsStatic> | undefined;

function sqlite(): Promise<SqlJsStatic> {
  sql ??= loadSql().catch((error) => {
    sql = undefined;
    throw error;
  });
  return sql;
}

export class SqlDatabases implements Databases {
  constructor(private readonly files: DatabaseFiles) {}

  async open(fileName: string, schema: DatabaseSchema): Promise<Database> {
    const database = new SqlDatabase(fileName, this.files);
    await database.transaction((session) => prepare(session, schema));
    return database;
  }
}

function prepare(session: DatabaseSession, schema: DatabaseSchema) {
  const version = Number(session.query('PRAGMA user_version')[0].user_version);
  if (version === schema.version) return;
  if (version > schema.version) {
    throw new Error(`The database has version ${version}, but this application knows only ${schema.version}`);
  }
  if (version === 0) schema.create(session);
  else schema.upgrade(session, version);
  session.run(`PRAGMA user_version = ${schema.version}`);
}

interface Copy extends StoredFile {
  file: SqlFile;
}

/**
 * Keeps a copy of the file in memory. A transaction first takes over what another context has stored, and
 * stores the file when it has changed something.
 */
class SqlDatabase implements Database {
  private copy: Copy | null = null;

  constructor(
    private readonly fileName: string,
    private readonly files: DatabaseFiles,
  ) {}

  transaction<T>(work: (session: DatabaseSession) => T): Promise<T> {
    return this.files.exclusively(this.fileName, async () => {
      const copy = await this.currentCopy();
      try {
        const session = new SqlSession(copy.file);
        copy.file.run('BEGIN');
        const result = work(session);
        if (result instanceof Promise) throw new Error('The work of a transaction cannot wait for anything');
        session.end();
        copy.file.run('COMMIT');
        if (session.hasChanged) await this.store(copy);
        return result;
      } catch (error) {
        // What did not reach the disk must not live on in memory.
        this.forgetCopy();
        throw error;
      }
    });
  }

  /** Frees the memory. A later transaction reads the file again. */
  close(): Promise<void> {
    return this.files.exclusively(this.fileName, async () => this.forgetCopy());
  }

  private async currentCopy() {
    const stored = await this.files.read(this.fileName, this.copy?.revision ?? null);
    if (stored || !this.copy) {
      const { Database } = await sqlite();
      this.forgetCopy();
      const { revision, bytes } = stored ?? { revision: 0, bytes: null };
      this.copy = { revision, bytes, file: new Database(bytes) };
    }
    return this.copy;
  }

  private async store(copy: Copy) {
    const changed = { revision: copy.revision + 1, bytes: copy.file.export() };
    await this.files.write(this.fileName, changed, copy.bytes);
    Object.assign(copy, changed);
  }

  private forgetCopy() {
    this.copy?.file.close();
    this.copy = null;
  }
}

const readsOnly = /^\s*(select|pragma)\b/i;

class SqlSession implements DatabaseSession {
  hasChanged = false;
  /** By their text: what is done for thousands of rows is prepared once. */
  private readonly statements = new Map<string, Statement>();

  constructor(private readonly file: SqlFile) {}

  query(sql: string, values?: SqlValue[]): SqlRow[] {
    // "INSERT … RETURNING" answers rows too.
    if (!readsOnly.test(sql)) this.hasChanged = true;
    const statement = this.prepared(sql);
    statement.bind(values);
    const rows: SqlRow[] = [];
    while (statement.step()) rows.push(statement.getAsObject() as SqlRow);
    statement.reset();
    return rows;
  }

  run(sql: string, values?: SqlValue[]): number {
    this.hasChanged = true;
    // Without values it can be several statements.
    if (values) this.prepared(sql).run(values);
    else this.file.run(sql);
    return this.file.getRowsModified();
  }

  end() {
    for (const statement of this.statements.values()) statement.free();
  }

  private prepared(sql: string) {
    const statement = this.statements.get(sql) ?? this.file.prepare(sql);
    this.statements.set(sql, statement);
    return statement;
  }
}

export type SqlValue = string | number | Uint8Array | null;
export type SqlRow = Record<string, SqlValue>;

export interface DatabaseSession {
  query(sql: string, values?: SqlValue[]): SqlRow[];
  /** Answers how many rows changed. */
  run(sql: string, values?: SqlValue[]): number;
}

export interface Database {
  /** One transaction at a time, also among several contexts. On the disk when its promise resolves. */
  transaction<T>(work: (session: DatabaseSession) => T): Promise<T>;
  close(): Promise<void>;
}

export interface DatabaseSchema {
  version: number;
  create(session: DatabaseSession): void;
  upgrade(session: DatabaseSession, fromVersion: number): void;
}

export interface Databases {
  open(fileName: string, schema: DatabaseSchema): Promise<Database>;
}

/** The application's log, appended to by every context; read as one text. */
export interface LogFile {
  append(entry: string): Promise<void>;
  readAll(): Promise<string>;
}

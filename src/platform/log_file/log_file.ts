/** The application's log, appended to by every context. It grows for ever. */
export interface LogFile {
  append(entry: string): Promise<void>;
  readAll(): Promise<string>;
  /** In parts of many whole entries, the last ones first. */
  readBack(): AsyncIterable<string>;
}

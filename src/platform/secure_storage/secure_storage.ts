/** Secrets, encrypted on the disk. */
export interface SecureStorage {
  read(key: string): Promise<string | null>;
  /** Null removes the key. */
  write(key: string, value: string | null): Promise<void>;
  /** Several changes in one transaction. */
  writeAll(values: Record<string, string | null>): Promise<void>;
  /** In one transaction: everything goes, and only these values are there. */
  replaceAll(values: Record<string, string>): Promise<void>;
}

/** Secrets, encrypted on the disk. */
export interface SecureStorage {
  read(key: string): Promise<string | null>;
  /** Null removes the key. */
  write(key: string, value: string | null): Promise<void>;
  /** Several changes in one transaction. */
  writeAll(values: Record<string, string | null>): Promise<void>;
  /** In one transaction: everything goes but what stands under these keys. */
  keepOnly(keys: readonly string[]): Promise<void>;
}

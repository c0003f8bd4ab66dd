/** A named store of values under text keys, each encrypted with the box's own AES-256 key. */
export interface EncryptedBox {
  get<T>(key: string): Promise<T | undefined>;
  keys(): Promise<string[]>;
  /**
   * Reads, changes and stores one value while no other context can touch it. Undefined removes the key.
   * Resolves when the change is on the disk.
   */
  update<T>(key: string, change: (value: T | undefined) => T | undefined): Promise<void>;
  /** Longer work on one subject, which no two contexts do at once. Reading and changing go on meanwhile. */
  exclusively<T>(subject: string, work: () => Promise<T>): Promise<T>;
}

export interface EncryptedBoxes {
  /** The key has 32 bytes. A value that another key encrypted reads as absent. */
  open(name: string, key: Uint8Array): Promise<EncryptedBox>;
}

export interface WatchItem {
  path: string;
  data: Readonly<Record<string, string>>;
  /** Goes out at once, not when it suits the battery. */
  isUrgent: boolean;
}

/** The data that a phone shares with the watch of its owner. */
export interface Watch {
  isSupported(): Promise<boolean>;
  /** Before anything is shared. */
  configure(): Promise<void>;
  /** Of every watch: "wear://*" followed by the items' path. */
  deleteDataItems(uri: string): Promise<void>;
  /** Answers what is shared now, or null when it could not be stored. */
  putDataItem(item: WatchItem): Promise<WatchItem | null>;
}

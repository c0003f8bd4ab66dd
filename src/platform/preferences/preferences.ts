export type Preference = string | number | boolean;

/** Plain settings. Reading is immediate, from a copy in memory; a change is on the disk when its promise resolves. */
export interface Preferences {
  get<T extends Preference>(key: string): T | undefined;
  set(key: string, value: Preference): Promise<void>;
  /** In one transaction: everything goes but what stands under these keys. A full disk has room for it. */
  keepOnly(keys: readonly string[]): Promise<void>;
  /** Takes over what another context of the application has written. */
  reload(): Promise<void>;
}

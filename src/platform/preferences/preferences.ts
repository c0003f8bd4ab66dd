export type Preference = string | number | boolean;

/** Plain settings. Reading is immediate, from a copy in memory; a change is on the disk when its promise resolves. */
export interface Preferences {
  get<T extends Preference>(key: string): T | undefined;
  set(key: string, value: Preference): Promise<void>;
  /** In one transaction: everything goes, and only these values are there. */
  replaceAll(values: Record<string, Preference>): Promise<void>;
  /** Takes over what another context of the application has written. */
  reload(): Promise<void>;
}

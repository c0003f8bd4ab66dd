/** What this build and this phone are. */
export interface BuildFacts {
  getFlavor(): Promise<string>;
  getVersion(): Promise<string>;
  getBuildNumber(): Promise<string>;
  getPackageName(): Promise<string>;
  getTimeZone(): Promise<string>;
  /** The device's build facts, such as "manufacturer", "model" and "version.release". */
  getDeviceInformation(): Promise<Record<string, unknown>>;
  /** The languages that the person prefers, best first, such as "pt-BR". */
  getLanguages(): readonly string[];
}

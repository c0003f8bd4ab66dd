/** Settings that the operator can change while applications are in use. Every value is a text. */
export interface RemoteConfig {
  /** Fetches unless the last success is younger than the interval. Throws when it can't; active values stay. */
  fetchAndActivate(limits: { timeoutMs: number; minimumIntervalMs: number }): Promise<void>;
  /** The active value, kept between runs. */
  get(key: string): string | undefined;
}

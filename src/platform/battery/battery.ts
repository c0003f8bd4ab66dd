export interface Battery {
  /** In percent. */
  getLevel(): Promise<number | null>;
  isCharging(): Promise<boolean>;
}

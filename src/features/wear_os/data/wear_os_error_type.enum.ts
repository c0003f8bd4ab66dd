/** Why nothing reached the watch. */
export enum WearOsErrorType {
  /** The phone can't share anything with a watch. */
  unsupported = 'unsupported',
  unknown = 'unknown',
}

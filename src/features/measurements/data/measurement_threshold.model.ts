/** The bounds within which the values of one data type are good for a patient. */
export interface MeasurementThresholdModel {
  /** A data-type code, such as "SYS". */
  readonly dataType: string;
  /** Critically low, low, high, critically high; any of them may be missing. */
  readonly thresholds: readonly (number | null)[];
}

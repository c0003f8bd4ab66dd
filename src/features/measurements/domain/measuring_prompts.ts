import type { HealthStore } from '../data/add_measurement_helper';

/** What the person is told and asked while measuring, whatever screen they are on. */
export interface MeasuringPrompts {
  alert(message: string): void;
  /** Says what the permissions are for; answers whether the person agrees. */
  explainPermissions(isLocationNeeded: boolean): Promise<boolean>;
  /** The same for what other applications have measured, which may have been somebody else's doing. */
  explainHealthStore(store: HealthStore, mayHoldOthers: boolean): Promise<boolean>;
}

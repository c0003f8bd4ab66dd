/** What the person is told and asked while measuring, whatever screen they are on. */
export interface MeasuringPrompts {
  alert(message: string): void;
  /** Says what the permissions are for; answers whether the person agrees. */
  explainPermissions(isLocationNeeded: boolean): Promise<boolean>;
}

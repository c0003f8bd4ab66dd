/**
 * One record, with its numbers in the units of the server: glucose in mg/dL, pressure in mmHg, weight in kg,
 * shares in percent. They are sent on as they are.
 */
export interface HealthConnectRecord {
  /** The name of its type, such as "WeightRecord". */
  type: string;
  /** Milliseconds since 1970. */
  start_date: number;
  end_date: number;
  /** Numbers, or texts that hold one. */
  values: (number | string | null)[];
}

/** The phone's Health Connect. Null means that it gave no answer. */
export interface HealthConnect {
  /** No answer where there is no such store. */
  checkForHealthConnect(): Promise<boolean | null>;
  /** Whether the phone knows for which types of records the application wants access. */
  checkPermissionListNotEmpty(): Promise<boolean | null>;
  setPermissionsList(list: { permissions: string[] }): Promise<boolean | null>;
  /** Asks the person for access to the types of the list. */
  requestPermission(): Promise<boolean | null>;
  getGrantedPermissions(): Promise<boolean | null>;
  /** The records of one type that ended between the two moments; with nights come their stages. */
  readMeasurements(wanted: {
    measurementType: string;
    dateStart: number;
    dateEnd: number;
  }): Promise<HealthConnectRecord[] | null>;
  revokeAllPermissions(): Promise<boolean | null>;
}

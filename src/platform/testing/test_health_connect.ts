import type { HealthConnect, HealthConnectRecord } from '../health_connect/health_connect';

/** What the person says when asked for access to a health store; "none" is a question that stays open. */
export type AccessAnswer = 'yes' | 'no' | 'none';

/** A Health Connect in memory. */
export class TestHealthConnect implements HealthConnect {
  isInstalled = true;
  answer: AccessAnswer = 'yes';
  records: HealthConnectRecord[] = [];
  /** The types to ask for, and those that may be read. */
  private wanted: readonly string[] = [];
  private granted: readonly string[] = [];

  get isAccessible() {
    return this.granted.length > 0;
  }

  checkForHealthConnect = async () => this.isInstalled || null;
  checkPermissionListNotEmpty = async () => this.wanted.length > 0;

  async setPermissionsList({ permissions }: { permissions: string[] }) {
    this.wanted = permissions;
    return true;
  }

  async requestPermission() {
    if (!this.isInstalled || this.answer === 'none') return null;
    if (this.answer === 'yes') this.granted = [...this.granted, ...this.wanted];
    return this.getGrantedPermissions();
  }

  getGrantedPermissions = async () => this.wanted.every((type) => this.granted.includes(type));

  async readMeasurements(wanted: { measurementType: string; dateStart: number; dateEnd: number }) {
    const { measurementType: type, dateStart, dateEnd } = wanted;
    if (!this.granted.includes(type)) throw new Error(`${type} may not be read`);
    const found = this.records.filter(
      (record) => record.type === type && record.end_date >= dateStart && record.end_date <= dateEnd,
    );
    return type === 'SleepSessionRecord' ? [...found, ...this.stagesOf(found)] : found;
  }

  private stagesOf(nights: readonly HealthConnectRecord[]) {
    return this.records.filter(
      ({ type, start_date: start, end_date: end }) =>
        type === 'SleepStageRecord' &&
        nights.some((night) => start >= night.start_date && end <= night.end_date),
    );
  }

  async revokeAllPermissions() {
    this.granted = [];
    return true;
  }
}

import type { HealthDataType } from '@/models/health_data_type';
import type { GoogleFit, HealthDataPoint, RecordedActivity } from '../google_fit/google_fit';
import type { AccessAnswer } from './test_health_connect';

/** A Google Fit in memory. */
export class TestGoogleFit implements GoogleFit {
  isInstalled = true;
  answer: AccessAnswer = 'yes';
  isAccessible = false;
  points: HealthDataPoint[] = [];
  /** Steps, with the moment at which they were counted. */
  steps: { count: number; at: Date }[] = [];
  activities: RecordedActivity[] = [];
  /** The one that is being recorded. */
  liveActivity: { kind: string; startedAt: number } | null = null;

  isAvailable = async () => this.isInstalled;
  checkPermissions = async () => this.isAccessible;

  async requestAuthorization() {
    if (this.isAccessible) return true;
    if (!this.isInstalled || this.answer === 'none') return null;
    this.isAccessible = this.answer === 'yes';
    return this.isAccessible;
  }

  async revokePermissions() {
    this.isAccessible = false;
    return true;
  }

  async getActivities({ startTime, endTime }: { startTime: number; endTime: number }) {
    this.checkAccess();
    return this.activities.filter(({ end_time: end }) => end >= startTime && end <= endTime);
  }

  async startActivity({ activity: kind }: { activity: string }) {
    this.checkAccess();
    this.liveActivity = { kind, startedAt: Date.now() };
    return true;
  }

  async stopActivity() {
    this.checkAccess();
    if (!this.liveActivity) return null;
    const { kind, startedAt } = this.liveActivity;
    const now = Date.now();
    const recorded = {
      start_time: startedAt,
      end_time: now,
      duration: now - startedAt,
      activity_type: kind,
    };
    this.liveActivity = null;
    this.activities = [...this.activities, recorded];
    return recorded;
  }

  async getHealthData(types: readonly HealthDataType[], start: Date, end: Date) {
    this.checkAccess();
    return this.points.filter(
      (point) => types.includes(point.type) && point.end >= start && point.end <= end,
    );
  }

  async getTotalSteps(start: Date, end: Date) {
    this.checkAccess();
    return this.steps.reduce((sum, { count, at }) => (at >= start && at < end ? sum + count : sum), 0);
  }

  private checkAccess() {
    if (!this.isInstalled || !this.isAccessible) throw new Error('Google Fit may not be read');
  }
}

import type { TaskModel } from '@/models/task.model';

/** What the person is asked and told about calls, whatever screen they are on. */
export interface CallPrompts {
  /**
   * Whether camera and microphone may be used; asks for them when nobody has decided yet, as long as the call is
   * still there.
   */
  getVideoCallPermission(isCallThere: () => boolean): Promise<boolean>;
  /** Something went wrong. */
  reportFailure(): void;
  /** The call has ended, and its screen is gone. */
  reportEnd(): void;
  /** The call of an appointment is over: asks how it went. */
  askForAppointmentEnd(task: TaskModel): void;
}

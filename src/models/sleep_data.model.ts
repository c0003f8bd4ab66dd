import { record, text } from './record';

/** A part of a night that was spent in one stage. */
export class SleepDataModel extends record({
  /** Local date and time without a zone, as `endTime`. */
  startTime: text,
  endTime: text,
  /** "SLEEPING", "AWAKE", "OUT_OF_BED", "LIGHT", "DEEP" or "REM". */
  stage: text,
}) {
  get durationMs() {
    return new Date(this.endTime).getTime() - new Date(this.startTime).getTime();
  }
}

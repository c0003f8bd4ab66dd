import { parseISO } from 'date-fns';
import { record, text, withDefault } from './record';

/** Health stores write the last one in one word. */
const wakingStages = ['AWAKE', 'OUT_OF_BED', 'OUTOFBED'];

/** The server may leave it out; such a part doesn't count. */
const known = withDefault(text, '');

/** A part of a night that was spent in one stage. */
export class SleepDataModel extends record({
  /** Local date and time without a zone, as `endTime`. */
  startTime: known,
  endTime: known,
  /** "SLEEPING", "AWAKE", "OUT_OF_BED", "LIGHT", "DEEP" or "REM". */
  stage: known,
}) {
  get isAsleep() {
    return !wakingStages.includes(this.stage.toUpperCase());
  }

  /** Not a number where one of its times isn't known. */
  get durationMs() {
    return parseISO(this.endTime).getTime() - parseISO(this.startTime).getTime();
  }
}

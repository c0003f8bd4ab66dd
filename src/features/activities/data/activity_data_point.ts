import { type Codec, integer, named, record, text } from '@/models/record';
import { ActivityType, activityTypeOf } from './activity_type.enum';

/** Milliseconds since 1970. */
const epoch: Codec<Date> = {
  read(json) {
    const date = new Date(integer.read(json));
    if (Number.isNaN(date.getTime())) throw new RangeError(`${json} is no moment`);
    return date;
  },
  write: (date) => date.getTime(),
};

const kind: Codec<ActivityType> = {
  read(json) {
    const type = json === 'null' ? ActivityType.OTHER : activityTypeOf(text.read(json));
    if (!type) throw new RangeError(`${json} is no kind of exercise`);
    return type;
  },
  write: (type) => type,
};

/** An activity as the phone's Google Fit describes it. */
export class ActivityDataPoint extends record({
  activityType: named('activity_type', kind),
  /** In milliseconds, without the pauses. */
  duration: integer,
  startDate: named('start_time', epoch),
  endDate: named('end_time', epoch),
}) {}

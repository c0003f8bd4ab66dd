import { lightFormat } from 'date-fns';
import { momentAndKind } from '@/core/data/settled_imports';
import { StringExtension } from '@/core/extensions/string_extension';
import { type Codec, flag, integer, named, optional, record, text, withDefault } from '@/models/record';
import { ActivityType, activityTypeOf } from './activity_type.enum';

/** The server may know kinds that the application doesn't. */
const kind: Codec<ActivityType> = {
  read: (json) => activityTypeOf(json) ?? ActivityType.OTHER,
  write: (type) => type,
};

/** The server keeps the phone's local time, to the second. */
const moment: Codec<Date> = {
  read: (json) => StringExtension.toLocalDate(text.read(json)),
  write: (date) => lightFormat(date, 'yyyy-MM-dd HH:mm:ss'),
};

/** A walk, a swim or another exercise, on its way to the server or back from there. */
export class ActivityModel extends record({
  activityType: named('type', kind),
  startDate: moment,
  endDate: moment,
  /** In milliseconds, without the pauses, which only the phone knows. */
  duration: { ...optional<number>(integer), read: () => null },
  /** Ticked by the user. */
  shouldSend: withDefault(flag, true),
  appRegUserID: withDefault(text, ''),
}) {
  /** Only full ones count. */
  get minutes() {
    const { duration, startDate, endDate } = this;
    return Math.trunc((duration ?? endDate.getTime() - startDate.getTime()) / 60_000);
  }

  /** Equal for what Google Fit has recorded and what the server has received of it. */
  get momentAndKind() {
    return momentAndKind(this.endDate, this.activityType);
  }

  override toJson() {
    const { type, startDate, endDate } = super.toJson();
    return { type, startDate, endDate };
  }
}

import { ActivityModel } from '@/features/activities/data/activity.model';
import { ActivityType } from '@/features/activities/data/activity_type.enum';
import { ActivityCardTypeEnum, ActivityCardWidget } from '@/features/activities/ui/activity_card.widget';
import type { Group } from '../group';

const activity = (activityType: ActivityType, minutes: number, shouldSend = true) => {
  const startDate = new Date(2026, 2, 7, 8, 5);
  const endDate = new Date(startDate.getTime() + minutes * 60_000);
  return new ActivityModel({ activityType, startDate, endDate, shouldSend });
};

const activities = [
  activity(ActivityType.WALKING, 42),
  activity(ActivityType.HIGH_INTENSITY_INTERVAL_TRAINING, 0.5, false),
  activity(ActivityType.BACK_COUNTRY_SKIING, 185),
];

const cards = (type: ActivityCardTypeEnum) =>
  activities.map((each) => <ActivityCardWidget key={each.momentAndKind} type={type} activity={each} />);

export default {
  specimens: {
    'To tick': <div>{cards(ActivityCardTypeEnum.check)}</div>,
    Sent: <div className="flex flex-col gap-10">{cards(ActivityCardTypeEnum.list)}</div>,
  },
} satisfies Group;

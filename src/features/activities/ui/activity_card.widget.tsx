import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import { CheckSquare } from '@/core/ui/checkbox.widget';
import { MeasurementConstants } from '@/resources/measurement_constants';
import * as Utils from '@/utils/utils';
import type { ActivityModel } from '../data/activity.model';
import { activityTypeName } from './activity_type_name';

export enum ActivityCardTypeEnum {
  /** A row to tick. */
  check,
  /** A card. */
  list,
}

interface ActivityCardProps {
  type: ActivityCardTypeEnum;
  activity: ActivityModel;
  onTap?: () => void;
}

/** What somebody has done, for how long and when. */
export const ActivityCardWidget = ({ type, activity, onTap = () => {} }: ActivityCardProps) =>
  type === ActivityCardTypeEnum.check ? (
    // biome-ignore lint/a11y/noLabelWithoutControl: the square is the control.
    <label className="flex cursor-pointer items-center gap-10 border-main-blue/15 border-b bg-white py-12 has-focus-visible:bg-main-blue/10">
      <CheckSquare value={activity.shouldSend} onTap={onTap} />
      <Activity activity={activity} />
    </label>
  ) : (
    <div className="flex items-center gap-10 rounded-16 border border-main-blue/10 bg-white p-10 shadow-sm">
      <Activity activity={activity} />
    </div>
  );

function Activity({ activity }: { activity: ActivityModel }) {
  const texts = useLocalizations();
  const { activityType, minutes, startDate } = activity;
  return (
    <>
      <span className="grid size-44 shrink-0 place-items-center rounded-44 bg-good-green/15 text-good-green/60">
        <AppImage asset={MeasurementConstants.getIconFileName('SC')} className="size-28" />
      </span>
      <span className="min-w-0 grow">
        <b className="block">{activityTypeName(activityType, texts)}</b>
        <span className="block leading-tight">
          <b className="whitespace-nowrap text-readable-green">
            {minutes > 0 ? minutes : '< 1'} {texts.text('notificationTab.minute')}
          </b>
          <span className="text-13 text-dark-blue/75">
            {Utils.getMeasurementCardDate(Utils.toLocalIsoString(startDate), texts)}
          </span>
        </span>
      </span>
    </>
  );
}

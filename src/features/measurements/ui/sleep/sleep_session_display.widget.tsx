import { lightFormat } from 'date-fns';
import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import type { ImageAsset } from '@/resources/image_assets';
import * as Utils from '@/utils/utils';

interface SleepSessionDisplayWidgetProps {
  start?: Date;
  end?: Date;
  minutes: number;
  /** The time awake is a part of it. */
  isInBed: boolean;
  /** How many minutes the person slept on the whole day, where that is something else. */
  dayTotal?: number;
}

export const timeText = (moment?: Date) => (moment ? lightFormat(moment, 'HH:mm') : '--:--');

/** From when to when a person slept or lay in bed, and how long. */
export function SleepSessionDisplayWidget(props: SleepSessionDisplayWidgetProps) {
  const { start, end, minutes, isInBed, dayTotal } = props;
  const texts = useLocalizations();
  const time = (moment?: Date) => <b> {timeText(moment)} </b>;
  return (
    <div className="flex gap-10">
      <Card
        title={texts.text(`measurementHistory.${isInBed ? 'inBed' : 'sleepSession'}`)}
        icon="assets/images/sleep.svg"
        minutes={minutes}
      >
        {texts.text('measurementHistory.from')}
        {time(start)}
        {texts.text('measurementHistory.until')}
        {time(end)}
      </Card>
      {dayTotal !== undefined && (
        <Card
          title={texts.text('measurementHistory.sleepTime')}
          icon="assets/images/time.svg"
          minutes={dayTotal}
        />
      )}
    </div>
  );
}

interface CardProps {
  title: string;
  icon: ImageAsset;
  minutes: number;
  children?: React.ReactNode;
}

const Card = ({ title, icon, minutes, children }: CardProps) => (
  <section className="flex min-w-0 flex-1 flex-col gap-4 rounded-16 bg-main-blue/10 p-12">
    <h3 className="font-bold text-readable-blue">{title}</h3>
    <p className="grow text-14">{children}</p>
    <p className="flex items-center gap-8 font-bold text-20 text-readable-blue">
      <AppImage asset={icon} className="size-24" />
      {Utils.formatMinutesToHoursAndMinutes(minutes)}
    </p>
  </section>
);

import { differenceInMinutes, lightFormat } from 'date-fns';
import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import type { ImageAsset } from '@/resources/image_assets';
import * as Utils from '@/utils/utils';

interface SleepSessionDisplayWidgetProps {
  start: Date;
  end: Date;
  /** How long the person slept on the whole day, where that was more than once. */
  dayTotal?: string;
}

/** From when to when a person slept, and how long. */
export function SleepSessionDisplayWidget({ start, end, dayTotal }: SleepSessionDisplayWidgetProps) {
  const texts = useLocalizations();
  const time = (moment: Date) => <b> {lightFormat(moment, 'HH:mm')} </b>;
  return (
    <div className="flex gap-10">
      <Card
        title={texts.text('measurementHistory.sleepSession')}
        icon="assets/images/sleep.svg"
        length={Utils.formatMinutesToHoursAndMinutes(differenceInMinutes(end, start))}
      >
        {texts.text('measurementHistory.from')}
        {time(start)}
        {texts.text('measurementHistory.until')}
        {time(end)}
      </Card>
      {dayTotal && (
        <Card
          title={texts.text('measurementHistory.sleepTime')}
          icon="assets/images/time.svg"
          length={dayTotal}
        />
      )}
    </div>
  );
}

interface CardProps {
  title: string;
  icon: ImageAsset;
  length: string;
  children?: React.ReactNode;
}

const Card = ({ title, icon, length, children }: CardProps) => (
  <section className="flex min-w-0 flex-1 flex-col gap-4 rounded-16 bg-main-blue/10 p-12">
    <h3 className="font-bold text-readable-blue">{title}</h3>
    <p className="grow text-14">{children}</p>
    <p className="flex items-center gap-8 font-bold text-20 text-readable-blue">
      <AppImage asset={icon} className="size-24" />
      {length}
    </p>
  </section>
);

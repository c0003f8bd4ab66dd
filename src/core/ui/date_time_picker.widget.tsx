import { useState } from 'react';
import { useLocalizations } from '../domain/use_controller';
import { DateTimeExtension } from '../extensions/date_time_extension';
import { DayWheel } from './day_wheel';
import { daysAround } from './picker_dates';
import { TimeWheels, timeOnWheels } from './time_wheels';
import { WheelPanel } from './wheel_panel';

/** How many days are offered before the initial one, and from it on. */
export const DateRange = {
  sixMonth: { before: 182, after: 182 },
  monthRange: { before: 30, after: 30 },
} as const;
export type DateRange = (typeof DateRange)[keyof typeof DateRange];

interface DateTimePickerWidgetProps {
  /** Receives the chosen day with the chosen hour and minute. */
  onSelected: (date: Date) => void;
  initialDate: Date;
  range: DateRange;
}

/** The panel that asks for a day with its time. */
export function DateTimePickerWidget({ onSelected, initialDate, range }: DateTimePickerWidgetProps) {
  const texts = useLocalizations();
  const [days] = useState(() => daysAround(initialDate, range.before, range.after));
  const [selectedDay, setSelectedDay] = useState<number>(range.before);
  const [time, setTime] = useState(() => timeOnWheels(initialDate));
  return (
    <WheelPanel
      title={texts.text('setDateTimeDialog.title')}
      onConfirm={() => onSelected(DateTimeExtension.copyWith(days[selectedDay], time))}
    >
      <DayWheel days={days} selected={selectedDay} onTurn={setSelectedDay} />
      <TimeWheels time={time} onTurn={setTime} />
    </WheelPanel>
  );
}

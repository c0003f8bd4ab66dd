import { useState } from 'react';
import { useLocalizations } from '../domain/use_controller';
import { DateTimeExtension } from '../extensions/date_time_extension';
import { TimeWheels, timeOnWheels } from './time_wheels';
import { WheelPanel } from './wheel_panel';

interface TimePickerWidgetProps {
  /** Receives the initial date with the chosen hour and minute. */
  onSelected: (date: Date) => void;
  initialTime: Date;
}

/** The panel that asks for a time of day. */
export function TimePickerWidget({ onSelected, initialTime }: TimePickerWidgetProps) {
  const texts = useLocalizations();
  const [date] = useState(initialTime);
  const [time, setTime] = useState(() => timeOnWheels(initialTime));
  return (
    <WheelPanel
      title={texts.text('setTimeDialog.title')}
      onConfirm={() => onSelected(DateTimeExtension.copyWith(date, time))}
    >
      <TimeWheels time={time} onTurn={setTime} />
    </WheelPanel>
  );
}

import { isEqual } from 'date-fns';
import { useState } from 'react';
import { useLocalizations } from '../domain/use_controller';
import { DayWheel } from './day_wheel';
import { yearAround } from './picker_dates';
import { WheelPanel } from './wheel_panel';

interface DatePickerWidgetProps {
  /** Receives the chosen day, at the time of day of the initial date. */
  onSelected: (date: Date) => void;
  initialDate: Date;
}

/** The panel that asks for a day of the year around the initial one. */
export function DatePickerWidget({ onSelected, initialDate }: DatePickerWidgetProps) {
  const texts = useLocalizations();
  const [days] = useState(() => yearAround(initialDate));
  const [selected, setSelected] = useState(() => days.findIndex((day) => isEqual(day, initialDate)));
  return (
    <WheelPanel title={texts.text('setDateDialog.title')} onConfirm={() => onSelected(days[selected])}>
      <DayWheel days={days} selected={selected} onTurn={setSelected} />
    </WheelPanel>
  );
}

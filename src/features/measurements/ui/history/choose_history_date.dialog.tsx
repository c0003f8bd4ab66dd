import { startOfDay } from 'date-fns';
import { useId, useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { DayWheel } from '@/core/ui/day_wheel';
import { yearAround } from '@/core/ui/picker_dates';
import { WheelPanel } from '@/core/ui/wheel_panel';

interface ChooseHistoryDateDialogProps {
  startDate: Date;
  endDate: Date;
  onDatesSelected: (start: Date, end: Date) => void;
}

/** Asks for the first and the last day of a history. */
export function ChooseHistoryDateDialog({
  startDate,
  endDate,
  onDatesSelected,
}: ChooseHistoryDateDialogProps) {
  const texts = useLocalizations();
  const [start, startWheel] = useDayWheel(startDate, texts.text('fullHistoryScreen.startDate'));
  const [end, endWheel] = useDayWheel(endDate, texts.text('fullHistoryScreen.endDate'));
  const endsTooEarly = end <= start;
  return (
    <WheelPanel
      title={texts.text('fullHistoryScreen.selectDates')}
      isRefused={endsTooEarly}
      onConfirm={() => onDatesSelected(start, end)}
    >
      <div className="w-full">
        <div className="flex justify-around">
          {startWheel}
          {endWheel}
        </div>
        <p className="min-h-44 pt-4 text-center text-alert" role="status">
          {endsTooEarly && texts.text('fullHistoryScreen.endsTooEarly')}
        </p>
      </div>
    </WheelPanel>
  );
}

/** The chosen day, and the wheel under its name. */
function useDayWheel(initialDate: Date, name: string) {
  const id = useId();
  const [days] = useState(() => yearAround(startOfDay(initialDate)));
  const [selected, setSelected] = useState(() =>
    days.findIndex((day) => day.getTime() === startOfDay(initialDate).getTime()),
  );
  const wheel = (
    <div key={id} className="text-center">
      <span className="font-semibold text-readable-blue" aria-hidden="true">
        {name}
      </span>
      <DayWheel label={name} days={days} selected={selected} onTurn={setSelected} />
    </div>
  );
  return [days[selected], wheel] as const;
}

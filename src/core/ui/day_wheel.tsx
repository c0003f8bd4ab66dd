import * as Utils from '@/utils/utils';
import { useLocalizations } from '../domain/use_controller';
import { WheelPicker } from './wheel_picker';

interface DayWheelProps {
  /** Tells two of them apart, for those who can't see them. */
  label?: string;
  days: readonly Date[];
  selected: number;
  onTurn: (index: number) => void;
}

/**
 * A wheel of days near today: "Mar 7". It ends where its days end: a year that starts anew would look as if it
 * went on, and choose a day of the past.
 */
export function DayWheel({ label, days, selected, onTurn }: DayWheelProps) {
  const texts = useLocalizations();
  return (
    <WheelPicker
      label={label ?? texts.text('wheelPicker.day')}
      entries={days.map(
        (day) => `${Utils.getMonthStringAbbreviation(day.getMonth() + 1, texts)} ${day.getDate()}`,
      )}
      selected={selected}
      onTurn={onTurn}
      className="h-220 w-120"
    />
  );
}

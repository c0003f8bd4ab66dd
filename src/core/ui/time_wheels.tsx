import { useLocalizations } from '../domain/use_controller';
import { WheelPicker } from './wheel_picker';

export interface TimeOfDay {
  hour: number;
  minute: number;
}

const minuteStep = 5;
const twoDigits = (value: number) => String(value).padStart(2, '0');
const hours = Array.from({ length: 24 }, (_, hour) => twoDigits(hour));
const minutes = Array.from({ length: 60 / minuteStep }, (_, index) => twoDigits(index * minuteStep));

/** The time that the wheels show at first: minutes are chosen in steps of five. */
export const timeOnWheels = (date: Date): TimeOfDay => ({
  hour: date.getHours(),
  minute: Math.floor(date.getMinutes() / minuteStep) * minuteStep,
});

interface TimeWheelsProps {
  time: TimeOfDay;
  /** Both wheels can run at once: each changes only its own part of what the other has left. */
  onTurn: (change: (time: TimeOfDay) => TimeOfDay) => void;
}

/** The wheels of hours and minutes, as several pickers show them. */
export function TimeWheels({ time, onTurn }: TimeWheelsProps) {
  const texts = useLocalizations();
  return (
    <>
      <WheelPicker
        label={texts.text('wheelPicker.hours')}
        entries={hours}
        selected={time.hour}
        onTurn={(hour) => onTurn((time) => ({ ...time, hour }))}
        loops
        className="h-220 w-72"
      />
      <span className="h-44 bg-main-blue/10 font-bold text-18 leading-44">:</span>
      <WheelPicker
        label={texts.text('wheelPicker.minutes')}
        entries={minutes}
        selected={time.minute / minuteStep}
        onTurn={(index) => onTurn((time) => ({ ...time, minute: index * minuteStep }))}
        loops
        className="h-220 w-72"
      />
    </>
  );
}

import { PeriodicityModel, PeriodicityTypeEnum } from '@/models/periodicity.model';
import { useLocalizations } from '../domain/use_controller';
import { ChoiceCard } from './choice_card';

/** The repetitions that can be chosen, by the name of their text. */
const repetitions = [
  { name: 'single', type: PeriodicityTypeEnum.single, options: 0 },
  { name: 'hourly', type: PeriodicityTypeEnum.hourly, options: 1 },
  { name: 'daily', type: PeriodicityTypeEnum.daily, options: 1 },
  { name: 'weekly', type: PeriodicityTypeEnum.weekly, options: 1 },
] as const;

interface PeriodicityPickerWidgetProps {
  onSelected: (periodicity: PeriodicityModel) => void;
  initialPeriodicity: PeriodicityModel;
}

/** The dialog that asks how a task repeats. A repetition that it can't offer leaves nothing chosen. */
export function PeriodicityPickerWidget({ onSelected, initialPeriodicity }: PeriodicityPickerWidgetProps) {
  const texts = useLocalizations();
  return (
    <ChoiceCard
      title={texts.text('addTaskScreen.repeat')}
      options={repetitions.map(({ name }) => texts.text(`choosePeriodicityDialog.${name}`))}
      initialIndex={positionOf(initialPeriodicity)}
      onKeep={(index) => {
        const { type, options } = repetitions[index];
        onSelected(new PeriodicityModel({ type, options }));
      }}
      className="max-h-326 min-h-326"
    />
  );
}

/** A repetition without an interval is the simple one of its kind. */
const positionOf = ({ type, options }: PeriodicityModel) =>
  repetitions.findIndex((each) => each.type === type && each.options === (options ?? each.options));

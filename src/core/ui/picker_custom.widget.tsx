import { ChoiceCard } from './choice_card';

interface PickerCustomWidgetProps {
  /** Receives the position of the option that is kept. */
  onSelected: (index: number) => void;
  /** -1 for none. */
  initialPosition: number;
  title: string;
  options: readonly string[];
}

/** The dialog that asks for one of any options. */
export function PickerCustomWidget({ onSelected, initialPosition, title, options }: PickerCustomWidgetProps) {
  return (
    <ChoiceCard
      title={title}
      options={options}
      initialIndex={initialPosition}
      onKeep={onSelected}
      className={`max-w-300 ${options.length > 2 ? 'max-h-550 min-h-550' : 'max-h-250 min-h-250'}`}
    />
  );
}

import { rootNavigator } from '@/core/navigation/navigator';
import { InputTriggerWidget } from '@/core/ui/input_trigger.widget';
import { ParameterSelectionDialog } from '@/core/ui/parameter_selection.dialog';

const numbers = Array.from({ length: 99 }, (_, index) => String(index + 1));

/** Asks for a number from 1 to 99. */
export const chooseNumber = (title: string, initial: number | null, onSelected: (number: number) => void) =>
  rootNavigator.showDialog(() => (
    <ParameterSelectionDialog
      title={title}
      options={numbers}
      initialIndex={Math.max(0, (initial ?? 1) - 1)}
      onSelected={(index) => onSelected(index + 1)}
    />
  ));

interface NumberRowProps {
  label: string;
  /** Of the wheel that opens. */
  title: string;
  number: number | null;
  value: string;
  onSelected: (number: number) => void;
}

/** The row of a form that holds a number. */
export const NumberRow = ({ label, title, number, value, onSelected }: NumberRowProps) => (
  <InputTriggerWidget
    iconAsset="assets/images/reload.svg"
    label={label}
    value={value}
    hasValue={number !== null}
    hasError={false}
    onTap={() => chooseNumber(title, number, onSelected)}
  />
);

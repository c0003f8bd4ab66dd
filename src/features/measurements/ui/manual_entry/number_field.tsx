import { useLocalizations } from '@/core/domain/use_controller';
import { fieldsOf, formatOf, typedNumber } from '../../domain/manual_inputs';
import { valueName } from '../measurement_name';
import { useAddMeasurement } from '../use_add_measurement';

/** One value of the measurement that is typed, as the field takes it: anything else can't be typed. */
export function useTypedValue(position: number) {
  const { manualEntry } = useAddMeasurement();
  const texts = useLocalizations();
  const format = formatOf(manualEntry, position);
  const value = manualEntry.manualValues[position] ?? '';
  return {
    value,
    /** For those who can't see what stands around it. */
    name: valueName(manualEntry, position, texts),
    unit: fieldsOf(manualEntry)[position].unit,
    format,
    /** Answers whether the field takes it. */
    change(text: string) {
      const typed = typedNumber(text, format, value);
      if (typed !== null) manualEntry.setManualMeasurementValue(typed, position);
      return typed !== null;
    },
  };
}

/** The field for a value, in digits that old eyes can read. */
export function NumberField({ position = 0 }: { position?: number }) {
  const { value, name, format, change } = useTypedValue(position);
  return (
    <input
      className="field-sizing-content min-h-64 min-w-100 border-main-blue border-b-2 text-center font-bold text-48 outline-none focus:border-dark-blue"
      inputMode={format.decimals > 0 ? 'decimal' : 'numeric'}
      enterKeyHint="done"
      autoComplete="off"
      aria-label={name}
      value={value}
      // What is typed replaces what was there.
      onFocus={({ currentTarget }) => currentTarget.select()}
      onChange={({ currentTarget }) => {
        const hasReplaced = currentTarget.value.length <= value.length;
        // What comes back is replaced by the next digit, as it would have been by this one.
        if (!change(currentTarget.value) && hasReplaced) queueMicrotask(() => currentTarget.select());
      }}
      onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.blur()}
    />
  );
}

import { useLocalizations } from '@/core/domain/use_controller';
import { fieldsOf, formatOf, isTypable } from '../../domain/manual_inputs';
import { useAddMeasurement } from '../use_add_measurement';

/** One value of the measurement that is typed, as the field takes it: anything else can't be typed. */
export function useTypedValue(position: number) {
  const { manualEntry } = useAddMeasurement();
  const format = formatOf(manualEntry, position);
  return {
    value: manualEntry.manualValues[position] ?? '',
    unit: fieldsOf(manualEntry)[position].unit,
    format,
    change(text: string) {
      if (isTypable(text, format)) manualEntry.setManualMeasurementValue(text, position);
    },
  };
}

/** The field for a value, in digits that old eyes can read. */
export function NumberField({ position = 0 }: { position?: number }) {
  const texts = useLocalizations();
  const { value, unit, format, change } = useTypedValue(position);
  return (
    <input
      className="field-sizing-content min-h-64 min-w-100 border-main-blue border-b-2 text-center font-bold text-48 outline-none focus:border-dark-blue"
      inputMode={format.decimals > 0 ? 'decimal' : 'numeric'}
      enterKeyHint="done"
      autoComplete="off"
      aria-label={texts.text(unit)}
      value={value}
      // What is typed replaces what was there.
      onFocus={({ currentTarget }) => currentTarget.select()}
      onChange={({ currentTarget }) => change(currentTarget.value)}
      onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.blur()}
    />
  );
}

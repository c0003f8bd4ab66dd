import { useLocalizations } from '@/core/domain/use_controller';
import { MeasurementConstants } from '@/resources/measurement_constants';
import { fieldsOf, formatOf, isTypable } from '../../domain/manual_inputs';
import { useAddMeasurement } from '../use_add_measurement';

/** One value of the measurement that is typed, as the field takes it: anything else can't be typed. */
export function useTypedValue(position: number) {
  const { manualEntry } = useAddMeasurement();
  const texts = useLocalizations();
  const format = formatOf(manualEntry, position);
  const fields = fieldsOf(manualEntry);
  const label = MeasurementConstants.getGridItemLabels(manualEntry.selectedDevice?.modelName ?? '');
  const ofPair = position === 0 ? 'measurementOcrScreen.firstValue' : 'measurementOcrScreen.secondValue';
  return {
    value: manualEntry.manualValues[position] ?? '',
    /** For those who can't see what stands around it. */
    name: texts.text(fields.length === 1 && label ? `manualMeasurementDialog.${label}` : ofPair),
    unit: fields[position].unit,
    format,
    /** Answers whether the field takes it. */
    change(text: string) {
      const isTaken = isTypable(text, format);
      if (isTaken) manualEntry.setManualMeasurementValue(text, position);
      return isTaken;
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
      onChange={({ currentTarget }) => change(currentTarget.value)}
      onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.blur()}
    />
  );
}

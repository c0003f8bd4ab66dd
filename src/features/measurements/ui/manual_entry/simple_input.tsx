import { useLocalizations } from '@/core/domain/use_controller';
import { announce } from '@/core/ui/announcer';
import { oneLess, oneMore } from '../../domain/manual_inputs';
import { NumberField, useTypedValue } from './number_field';

interface SimpleInputProps {
  position?: number;
  /** Where the unit stands; beside the field unless told otherwise. */
  unitPlace?: 'above' | 'elsewhere';
}

/** A value that can be typed, or turned up and down in steps of one. */
export function SimpleInput({ position = 0, unitPlace }: SimpleInputProps) {
  const texts = useLocalizations();
  const { value, name, unit, change } = useTypedValue(position);
  function turn(next: string) {
    if (change(next)) announce(next);
  }
  const step = (sign: string, label: string, next: (text: string) => string) => (
    <button
      type="button"
      className="h-52 w-100 font-bold text-48 text-readable-blue leading-none"
      aria-label={`${name}: ${label}`}
      onClick={() => turn(next(value))}
    >
      {sign}
    </button>
  );
  return (
    // Digits of this size can be read as they are, and would not fit if they grew.
    <div className="flex flex-col items-center [--text-scale:1]">
      {unitPlace === 'above' && <span className="text-20 leading-none">{texts.text(unit)}</span>}
      {step('+', texts.text('manualMeasurementDialog.more'), oneMore)}
      <div className="relative">
        <NumberField position={position} />
        {!unitPlace && (
          <span className="absolute bottom-8 left-full ml-8 whitespace-nowrap text-20">
            {texts.text(unit)}
          </span>
        )}
      </div>
      {step('−', texts.text('manualMeasurementDialog.less'), oneLess)}
    </div>
  );
}

import { useLocalizations } from '@/core/domain/use_controller';
import { NumberField, useTypedValue } from './number_field';
import { TemperatureRuler } from './temperature_ruler';

/** A temperature, typed or set on a ruler. */
export function TemperatureInput() {
  const texts = useLocalizations();
  const { value, unit, change } = useTypedValue(0);
  return (
    <div className="flex h-157 items-center gap-16">
      <TemperatureRuler value={value} onTurn={change} />
      <div className="flex items-center gap-8">
        <NumberField />
        <span className="text-38">{texts.text(unit)}</span>
      </div>
    </div>
  );
}

import { useId } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { StepMeasurementUnit } from '../../domain/step_measurement_unit';
import { useAddMeasurement } from '../use_add_measurement';
import { SimpleInput } from './simple_input';

const labels = { kilometers: 'km', minutes: 'min', steps: 'stepsUnit' } as const;

/** A walk, counted in steps or told by its length or duration. */
export const StepCountInput = () => (
  <div className="flex items-center gap-24">
    <SimpleInput unitPlace="elsewhere" />
    <UnitSelector />
  </div>
);

function UnitSelector() {
  const { manualEntry } = useAddMeasurement();
  const texts = useLocalizations();
  const name = useId();
  return (
    <div className="grid h-148 min-w-80 gap-2 overflow-hidden rounded-10" role="radiogroup">
      {Object.values(StepMeasurementUnit).map((unit) => (
        <label
          key={unit}
          className="relative grid cursor-pointer place-items-center bg-dark-blue/15 px-8 font-semibold text-16 has-checked:bg-dark-blue has-checked:text-white has-focus-visible:outline-2 has-focus-visible:-outline-offset-4"
        >
          <input
            type="radio"
            className="sr-only"
            name={name}
            checked={unit === manualEntry.stepsMeasurementUnit}
            onChange={() => manualEntry.setStepsMeasurementUnit(unit)}
          />
          {texts.text(`manualMeasurementDialog.${labels[unit]}`)}
        </label>
      ))}
    </div>
  );
}

/** How steps can be typed, in the order of the choice. */
export enum StepMeasurementUnit {
  kilometers = 'kilometers',
  minutes = 'minutes',
  steps = 'steps',
}

const stepsPerUnit: Record<StepMeasurementUnit, number> = { kilometers: 1312, minutes: 100, steps: 1 };

/** A count with one decimal, as the server keeps steps: "3280.0". */
export function toStepCount(value: string, unit: StepMeasurementUnit) {
  const count = Math.round(Number(value) * stepsPerUnit[unit]);
  if (value.trim() === '' || Number.isNaN(count)) throw new TypeError(`"${value}" is no number of ${unit}`);
  return count.toFixed(1);
}

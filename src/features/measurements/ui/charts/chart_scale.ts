/** Where a chart's points lie, in design units, with room for labels at its left and below. */
export interface Plot {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/** The values at the lower and the upper end of the vertical axis. */
export interface Range {
  min: number;
  max: number;
}

export const heightOf = ({ top, bottom }: Plot, { min, max }: Range, value: number) =>
  bottom - ((value - min) / (max - min)) * (bottom - top);

const mostLabels = 6;

/** The round numbers between the ends of an axis, as many as can be labelled. */
export function axisSteps({ min, max }: Range): number[] {
  const atLeast = (max - min) / mostLabels;
  const magnitude = 10 ** Math.max(0, Math.floor(Math.log10(atLeast)));
  const interval = magnitude * [1, 2, 5, 10].find((factor) => factor * magnitude >= atLeast)!;
  const first = Math.ceil(min / interval) * interval;
  return Array.from(
    { length: Math.floor((max - first) / interval) + 1 },
    (_, step) => first + step * interval,
  );
}

/** "9999" or "13k", or "12.5k" where the next label is less than a thousand away. */
export const axisLabel = (value: number, interval = 1000) =>
  value > 9999 ? `${(value / 1000).toFixed(interval < 1000 ? 1 : 0)}k` : String(Math.trunc(value));

/** A measured number always shows that it may have a fraction: "120.0" and "36.6". */
export const decimalText = (value: number) =>
  Number.isInteger(value) ? value.toFixed(1) : String(Number(value.toFixed(2)));

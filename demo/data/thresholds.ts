/** Critically low, low, high and critically high; null where there is no bound. */
export type Bounds = [number | null, number | null, number | null, number | null];
export type Thresholds = Record<string, Bounds>;

export const usualThresholds = (): Thresholds => ({
  SYS: [80, 90, 140, 180],
  DIAS: [50, 60, 90, 110],
  BGV: [null, 70, 180, null],
  BHR: [40, 50, 100, 130],
  BTV: [35, 36, 37.5, 38.5],
  BSO: [88, 92, null, null],
  BWV: [null, null, null, null],
});

/** 0 good, 1 alert, 2 critical. */
function judge(value: number, [criticalLow, low, high, criticalHigh]: Bounds) {
  if (value < (criticalLow ?? low ?? -Infinity)) return 2;
  if (value < (low ?? -Infinity)) return 1;
  if (value <= (high ?? -Infinity)) return 0;
  if (value >= (criticalHigh ?? high ?? Infinity)) return 2;
  return criticalHigh === null ? 0 : 1;
}

export const stateOf = (types: string[], values: string[], thresholds: Thresholds) =>
  Math.max(
    0,
    ...types.map((type, index) => {
      const bounds = thresholds[type];
      return bounds && values[index] !== undefined ? judge(Number(values[index]), bounds) : 0;
    }),
  );

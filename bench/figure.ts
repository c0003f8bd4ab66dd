/** Something that was measured. Times count only in comparison with others of the same run. */
export interface Figure {
  what: string;
  value: number;
  unit: string;
  comparison?: { what: string; value: number };
  /** For the ratio if there is a comparison, else for the value. */
  limit?: number;
}

const round = (value: number) => String(Number(value.toPrecision(value < 100 ? 2 : 3)));

/** "The splash screen paints: 210 ms; an empty React page: 180 ms; ratio 1.17, at most 1.3" */
export function describe({ what, value, unit, comparison, limit }: Figure): string {
  const ratio = comparison && value / comparison.value;
  const isOver = limit !== undefined && (ratio ?? value) > limit;
  const parts = [
    `${what}: ${round(value)} ${unit}`.trimEnd(),
    comparison && `${comparison.what}: ${round(comparison.value)} ${unit}`,
    [
      ratio !== undefined && `ratio ${ratio.toFixed(2)}`,
      limit !== undefined && `at most ${limit}${isOver ? ', exceeded' : ''}`,
    ]
      .filter(Boolean)
      .join(', '),
  ];
  return parts.filter(Boolean).join('; ');
}

export const median = (values: readonly number[]) =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];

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

function cells({ what, value, unit, comparison, limit }: Figure): string[] {
  const ratio = comparison && value / comparison.value;
  const isOver = limit !== undefined && (ratio ?? value) > limit;
  return [
    what,
    `${round(value)} ${unit}`,
    comparison ? `${round(comparison.value)} ${unit}, ${comparison.what}` : '',
    ratio === undefined ? '' : ratio.toFixed(2),
    limit === undefined ? '' : `${limit}${isOver ? ', exceeded' : ''}`,
  ];
}

export function printTable(figures: readonly Figure[]) {
  const rows = [['', 'measured', 'compared with', 'ratio', 'at most'], ...figures.map(cells)];
  const widths = rows[0].map((_, column) => Math.max(...rows.map((row) => row[column].length)));
  for (const row of rows) console.log(row.map((cell, column) => cell.padEnd(widths[column] + 2)).join(''));
}

export const median = (values: readonly number[]) =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];

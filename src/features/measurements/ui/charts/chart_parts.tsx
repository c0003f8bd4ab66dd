import { AppColors } from '@/resources/app_colors';
import { axisLabel, axisSteps, heightOf, type Plot, type Range } from './chart_scale';

/** Dark enough for small texts. */
export const chartText = 'var(--color-readable-blue)';

interface ValueAxisProps {
  plot: Plot;
  range: Range;
  labelOf?: (value: number, interval?: number) => string;
  hasLines?: boolean;
}

export function ValueAxis({ plot, range, labelOf = axisLabel, hasLines = false }: ValueAxisProps) {
  const steps = axisSteps(range);
  const interval = steps.length > 1 ? steps[1] - steps[0] : undefined;
  return steps.map((value) => {
    const y = heightOf(plot, range, value);
    return (
      <g key={value}>
        {hasLines && <line x1={plot.left} x2={plot.right} y1={y} y2={y} stroke={AppColors.mainBlue15.css} />}
        <text x={plot.left - 8} y={y + 4} fontSize="12" textAnchor="end" fill={chartText}>
          {labelOf(value, interval)}
        </text>
      </g>
    );
  });
}

interface ChartTooltipProps {
  plot: Plot;
  /** What it is about. */
  x: number;
  lines: readonly string[];
  fill: string;
  color: string;
}

const characterWidth = 8.5;
const lineHeight = 19;

/** Says at the top of a chart what was touched. */
export function ChartTooltip({ plot, x, lines, fill, color }: ChartTooltipProps) {
  const width = Math.max(...lines.map(({ length }) => length)) * characterWidth + 12;
  const height = lines.length * lineHeight + 8;
  const left = Math.min(Math.max(x - width / 2, plot.left), plot.right - width);
  return (
    <g pointerEvents="none">
      <rect x={left} y="0" width={width} height={height} rx="6" fill={fill} />
      {lines.map((line, index) => (
        <text
          key={line}
          x={left + width / 2}
          y={(index + 1) * lineHeight}
          fontSize="15"
          fontWeight="700"
          textAnchor="middle"
          fill={color}
        >
          {line}
        </text>
      ))}
    </g>
  );
}

import { AppColors, type HexColor } from '@/resources/app_colors';
import * as Utils from '@/utils/utils';

interface TaskPieChartProps {
  total: number;
  done: number;
  rejected: number;
  /** In design units, like the chart's edge. */
  width?: number;
  edge?: number;
}

// Opaque, since the round ends lie over their neighbours.
const opaque = (color: HexColor) => Utils.getEquivalentColorWithoutOpacity(color).css;
const colors = {
  background: opaque(AppColors.mainBlue.withOpacity(0.05)),
  rest: opaque(AppColors.mainBlue30),
  done: opaque(AppColors.goodGreen60),
  rejected: opaque(AppColors.darkBlue60),
};

/** A ring: clockwise from the top the tasks that were refused, those that are done, and the rest. */
export function TaskPieChart({ total, done, rejected, width = 8, edge = 80 }: TaskPieChartProps) {
  const ring = { cx: edge / 2, cy: edge / 2, r: (edge - width) / 2, strokeWidth: width, fill: 'none' };
  const arc = (color: string, from: number, count: number) =>
    count > 0 && (
      <circle
        {...ring}
        stroke={color}
        strokeLinecap="round"
        pathLength={total}
        strokeDasharray={`${count} ${total}`}
        strokeDashoffset={-from}
      />
    );
  return (
    <svg
      className="-rotate-90"
      style={{ width: `calc(var(--unit) * ${edge})` }}
      viewBox={`0 0 ${edge} ${edge}`}
      aria-hidden="true"
    >
      <circle {...ring} stroke={colors.rest} fill={colors.background} />
      {arc(colors.done, rejected, done)}
      {arc(colors.rejected, 0, rejected)}
    </svg>
  );
}

import { AppColors } from '@/resources/app_colors';
import { ChartTooltip, chartText, ValueAxis } from './chart_parts';
import { heightOf } from './chart_scale';
import { TouchableChart } from './touchable_chart';

// In design units, with room for a tooltip of two lines above.
const size = { width: 328, height: 306 };
const plot = { left: 44, right: 324, top: 54, bottom: 268 };

export interface Bar {
  value: number;
  /** What stands below it. */
  label: string;
  /** What a touch shows; without it there is nothing to touch. */
  tooltip?: readonly string[];
  color?: string;
}

interface BarChartProps {
  title: string;
  bars: readonly Bar[];
  /** The upper end of the vertical axis. */
  max: number;
  /** The position of the touched bar, or -1. */
  touched: number;
  onTouch: (position: number) => void;
  valueLabel?: (value: number) => string;
}

/** Bars from zero up, each with what it stands for. */
export function BarChart({ title, bars, max, touched, onTouch, valueLabel }: BarChartProps) {
  const range = { min: 0, max };
  const slotWidth = (plot.right - plot.left) / bars.length;
  const xOf = (position: number) => plot.left + (position + 0.5) * slotWidth;
  const stops = bars.flatMap(({ label, tooltip }, position) =>
    tooltip ? { position, x: xOf(position), description: `${label}: ${tooltip.join(', ')}` } : [],
  );
  const touchedTooltip = bars[touched]?.tooltip;
  return (
    <section className="flex flex-col gap-20 px-10">
      <h2 className="text-center font-semibold text-18 text-readable-blue">{title}</h2>
      <TouchableChart
        label={title}
        {...size}
        stops={stops}
        touched={stops.findIndex(({ position }) => position === touched)}
        onTouch={(index) => onTouch(stops[index].position)}
      >
        <ValueAxis plot={plot} range={range} labelOf={valueLabel} />
        {bars.map(({ value, label, color = AppColors.mainBlue.css }, position) => {
          const y = heightOf(plot, range, value);
          return (
            <g key={label}>
              <rect
                x={xOf(position) - 9}
                y={y}
                width="18"
                height={plot.bottom - y}
                rx="4"
                fill={position === touched ? AppColors.darkBlue.css : color}
              />
              <text y={plot.bottom + 4} fontSize="12" textAnchor="middle" fill={chartText}>
                {label.split(' ').map((word) => (
                  <tspan key={word} x={xOf(position)} dy="14">
                    {word}
                  </tspan>
                ))}
              </text>
            </g>
          );
        })}
        {touchedTooltip && (
          <ChartTooltip
            plot={plot}
            x={xOf(touched)}
            lines={touchedTooltip}
            fill={AppColors.darkBlue.css}
            color="white"
          />
        )}
      </TouchableChart>
    </section>
  );
}

import { lightFormat } from 'date-fns';
import { useLocalizations } from '@/core/domain/use_controller';
import { AppColors } from '@/resources/app_colors';
import * as Utils from '@/utils/utils';
import type { SleepDay } from '../../domain/history/sleep_days';
import { chartText } from '../charts/chart_parts';
import { heightOf } from '../charts/chart_scale';
import { TouchableChart } from '../charts/touchable_chart';

// In design units.
const size = { width: 328, height: 170 };
const plot = { left: 4, right: 290, top: 4, bottom: 146 };
/** What a night should have: a line marks it. */
const enoughHours = 8;

interface SleepWeekBarChartWidgetProps {
  days: readonly SleepDay[];
  selected: number;
  onSelect: (index: number) => void;
}

/** The hours of sleep on each day. */
export function SleepWeekBarChartWidget({ days, selected, onSelect }: SleepWeekBarChartWidgetProps) {
  const texts = useLocalizations();
  const unmeasured = texts.text('measurementHistory.noMeasurement');
  const longest = Math.ceil(Math.max(...days.map(({ minutes }) => minutes)) / 60);
  const top = longest > enoughHours ? longest : enoughHours + 0.5;
  const range = { min: -0.5, max: top };
  const slotWidth = (plot.right - plot.left) / days.length;
  const xOf = (index: number) => plot.left + (index + 0.5) * slotWidth;
  return (
    <TouchableChart
      label={texts.text('measurementHistory.sleepWeek')}
      {...size}
      stops={days.map(({ day, minutes, sessions }, index) => ({
        x: xOf(index),
        description: `${Utils.getNextTaskTimeString(day, texts)}: ${sessions.length > 0 ? Utils.formatMinutesToHoursAndMinutes(minutes) : unmeasured}`,
      }))}
      touched={selected}
      onTouch={onSelect}
    >
      {Array.from({ length: Math.floor(top) + 1 }, (_, hour) => {
        const isMarked = hour === 0 || hour === enoughHours;
        const y = heightOf(plot, range, hour);
        return (
          <line
            // biome-ignore lint/suspicious/noArrayIndexKey: the hour itself.
            key={hour}
            x1={plot.left}
            x2={plot.right}
            y1={y}
            y2={y}
            stroke={(isMarked ? AppColors.mainBlue : AppColors.darkBlue10).css}
            strokeWidth={isMarked ? 1.5 : 0.5}
            strokeDasharray={isMarked ? '5 5' : undefined}
          />
        );
      })}
      <text
        x={plot.right + 8}
        y={heightOf(plot, range, enoughHours) + 4}
        fontSize="12"
        fontWeight="700"
        fill={chartText}
      >
        {enoughHours} h
      </text>
      {days.map(({ day, minutes }, index) => {
        const y = heightOf(plot, range, minutes / 60);
        return (
          <g key={day.getTime()}>
            {minutes > 0 && (
              <rect
                x={xOf(index) - 9}
                y={y}
                width="18"
                height={heightOf(plot, range, 0) - y}
                rx="6"
                fill={index === selected ? AppColors.mainBlue.css : '#90caf9'}
              />
            )}
            <text
              x={xOf(index)}
              y={plot.bottom + 16}
              fontSize="13"
              fontWeight={index === selected ? 700 : 400}
              textAnchor="middle"
              fill={AppColors.darkBlue.css}
            >
              {lightFormat(day, 'dd')}
            </text>
          </g>
        );
      })}
    </TouchableChart>
  );
}

import { useId } from 'react';
import type { SleepDataModel } from '@/models/sleep_data.model';
import { AppColors } from '@/resources/app_colors';
import * as Utils from '@/utils/utils';
import { toStageParts } from '../../domain/history/sleep_days';
import { heightOf } from '../charts/chart_scale';
import { stageLooks } from './stage_looks';

// In design units.
const size = { width: 328, height: 200 };
const plot = { left: 4, right: 324, top: 4, bottom: 176 };
const levels = { min: -0.5, max: 8 };

const yOf = (level: number) => heightOf(plot, levels, level);

/** The stages of a session, one after the other. The text below says the same in numbers. */
export function SleepChartWidget({ parts }: { parts: readonly SleepDataModel[] }) {
  const id = useId();
  const stages = toStageParts(parts);
  const total = stages.reduce((sum, { minutes }) => sum + minutes, 0);
  const xOf = (minutes: number) => plot.left + (minutes / Math.max(total, 1)) * (plot.right - plot.left);
  let passed = 0;
  const bars = stages.map(({ stage, minutes }) => {
    const start = passed;
    passed += minutes;
    return { ...stageLooks[stage], from: xOf(start), to: xOf(passed) };
  });
  return (
    <svg viewBox={`0 0 ${size.width} ${size.height}`} className="w-full" aria-hidden="true">
      <line
        x1={plot.left}
        x2={plot.right}
        y1={yOf(0)}
        y2={yOf(0)}
        stroke={AppColors.darkBlue10.css}
        strokeWidth="2"
      />
      {bars.slice(1).map((next, index) => {
        const bar = bars[index];
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a night never change.
          <g key={index}>
            <linearGradient
              id={`${id}${index}`}
              gradientUnits="userSpaceOnUse"
              x1="0"
              x2="0"
              y1={yOf(bar.level)}
              y2={yOf(next.level)}
            >
              <stop offset="0" stopColor={bar.color} />
              <stop offset="1" stopColor={next.color} />
            </linearGradient>
            <line
              x1={next.from}
              x2={next.from}
              y1={yOf(bar.level)}
              y2={yOf(next.level)}
              stroke={`url(#${id}${index})`}
            />
          </g>
        );
      })}
      {bars.map(({ level, color, from, to }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a part of less than a minute begins where the next one does.
        <rect key={index} x={from} y={yOf(level) - 9} width={to - from} height="18" fill={color} />
      ))}
      {parts.length > 0 && (
        <g fontSize="13" fill={AppColors.darkBlue75.css}>
          <text x={plot.left} y={plot.bottom + 18}>
            {Utils.dateStringToTimeString(parts[0].startTime)}
          </text>
          <text x={plot.right} y={plot.bottom + 18} textAnchor="end">
            {Utils.dateStringToTimeString(parts.at(-1)!.endTime)}
          </text>
        </g>
      )}
    </svg>
  );
}

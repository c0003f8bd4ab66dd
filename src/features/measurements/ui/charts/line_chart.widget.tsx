import { lightFormat } from 'date-fns';
import { useLocalizations } from '@/core/domain/use_controller';
import type { AppLocalizations } from '@/core/localization/app_localizations';
import { AppColors } from '@/resources/app_colors';
import * as Utils from '@/utils/utils';
import type { MeasurementDetailsController } from '../../domain/history/measurement_details.controller';
import {
  FlSpotsExtension,
  type GraphLine,
  MeasurementsGraphExtension,
} from '../../domain/history/measurements_graph_extension';
import { TimeFormat } from '../../domain/history/period';
import { measurementName } from '../measurement_name';
import { ChartTooltip, chartText, ValueAxis } from './chart_parts';
import { decimalText, heightOf } from './chart_scale';
import { TouchableChart } from './touchable_chart';

// In design units, with room for a tooltip of two lines above.
const size = { width: 328, height: 256 };
const plot = { left: 40, right: 316, top: 54, bottom: 226 };

const opaqueStateColor = (state: number) =>
  Utils.getEquivalentColorWithoutOpacity(Utils.getColor60ByState(state)).css;

/** What was measured in a period, with a line for each value. A touch chooses what the list below shows. */
export function LineChartWidget({ controller }: { controller: MeasurementDetailsController }) {
  const texts = useLocalizations();
  const { lastMeasurement, timeFormat, startDay, endDay, isDaySelected, touchedGraphIndex } = controller;
  const lines = controller.graphLines;
  const slots = MeasurementsGraphExtension.toAbscissaGraph({ start: startDay, end: endDay }, timeFormat);
  const range = { min: FlSpotsExtension.minY(lines), max: Math.max(1, FlSpotsExtension.maxY(lines)) };

  // Half a slot of room at both ends, so that the first and the last label are not cut.
  const slotWidth = (plot.right - plot.left) / slots.length;
  const xOf = (slot: number) => plot.left + (slot + 0.5) * slotWidth;
  const yOf = (value: number) => heightOf(plot, range, value);

  const measuredSlots = [...new Set(lines.flat().map(({ x }) => x))].sort((one, other) => one - other);
  const pointsAt = (slot: number) => lines.flatMap((line) => line.find(({ x }) => x === slot) ?? []);
  const valuesAt = (slot: number) =>
    pointsAt(slot).map(({ y }) => `${decimalText(y)} ${lastMeasurement.unit ?? ''}`.trim());
  const touched = isDaySelected ? measuredSlots.indexOf(touchedGraphIndex) : -1;

  return (
    <TouchableChart
      label={measurementName(lastMeasurement, texts)}
      {...size}
      stops={measuredSlots.map((slot) => ({
        x: xOf(slot),
        description: `${spokenSlot[timeFormat](slots[slot], texts)}: ${valuesAt(slot).join(', ')}`,
      }))}
      touched={touched}
      onTouch={(position) => controller.setTouchedGraphIndex(measuredSlots[position])}
    >
      <ValueAxis plot={plot} range={range} hasLines />
      <line
        x1={plot.left}
        x2={plot.right}
        y1={plot.bottom}
        y2={plot.bottom}
        stroke={AppColors.mainBlue.css}
      />
      {slots.map((slot, index) => (
        <text
          key={slot.getTime()}
          x={xOf(index)}
          y={plot.bottom + 18}
          fontSize={timeFormat === TimeFormat.year ? 10.5 : 12}
          textAnchor="middle"
          fill={chartText}
        >
          {slotLabel[timeFormat](slot, index, slots.length - 1, texts)}
        </text>
      ))}
      {touched !== -1 && (
        <line
          x1={xOf(touchedGraphIndex)}
          x2={xOf(touchedGraphIndex)}
          y1={0}
          y2={plot.bottom}
          stroke={AppColors.darkBlue.css}
          strokeDasharray="6 6"
        />
      )}
      {lines.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line is known by the position of its value.
        <Line key={index} points={line.map(({ x, y, state }) => ({ x: xOf(x), y: yOf(y), state }))} />
      ))}
      {touched !== -1 && (
        <ChartTooltip
          plot={plot}
          x={xOf(touchedGraphIndex)}
          lines={valuesAt(touchedGraphIndex)}
          fill={opaqueStateColor(pointsAt(touchedGraphIndex)[0].state)}
          color={AppColors.altBlack.css}
        />
      )}
    </TouchableChart>
  );
}

function Line({ points }: { points: GraphLine }) {
  if (points.length === 0) return null;
  const path = `M${points.map(({ x, y }) => `${x} ${y}`).join('L')}`;
  const area = `${path}L${points.at(-1)!.x} ${plot.bottom}L${points[0].x} ${plot.bottom}Z`;
  return (
    <>
      <path d={area} fill={AppColors.mainBlue10.css} />
      <path d={path} fill="none" stroke={AppColors.mainBlue.css} strokeWidth="2" />
      {points.map(({ x, y, state }) => (
        <circle
          key={x}
          cx={x}
          cy={y}
          r="5"
          fill={opaqueStateColor(state)}
          stroke={Utils.getColorByState(state).css}
        />
      ))}
    </>
  );
}

const everyThird = (index: number, last: number) => index % 3 === 0 && last - index > 1;

/** What stands below a slot; there is no room for all hours and days. */
const slotLabel: Record<
  TimeFormat,
  (slot: Date, index: number, last: number, texts: AppLocalizations) => string | false
> = {
  [TimeFormat.day]: (slot) => slot.getHours() % 3 === 0 && `${slot.getHours()}H`,
  [TimeFormat.week]: (slot) => String(slot.getDate()),
  [TimeFormat.month]: (slot, index, last) =>
    (everyThird(index, last) || index === last) && lightFormat(slot, 'dd'),
  [TimeFormat.year]: (slot, _index, _last, texts) =>
    Utils.getMonthStringAbbreviation(slot.getMonth() + 1, texts),
};

const spokenSlot: Record<TimeFormat, (slot: Date, texts: AppLocalizations) => string> = {
  [TimeFormat.day]: (slot) => Utils.getSchedulingTimeString(slot),
  [TimeFormat.week]: Utils.getNextTaskTimeString,
  [TimeFormat.month]: Utils.getNextTaskTimeString,
  [TimeFormat.year]: Utils.getMonthAndYear,
};

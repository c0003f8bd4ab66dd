import { differenceInCalendarDays, min } from 'date-fns';
import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { ManualDeviceTypeEnum } from '@/models/manual_device_type';
import { MeasurementValueState, type ValueBounds } from '@/models/measurement_value_state';
import { AppColors } from '@/resources/app_colors';
import type { MeasurementDetailsController } from '../../domain/history/measurement_details.controller';
import { averagedHours, MeasurementsGraphExtension } from '../../domain/history/measurements_graph_extension';
import { MeasurementsStatsExtension } from '../../domain/history/measurements_stats_extension';
import { isPortion, ofWholeDays } from '../../domain/history/portions';
import { BarChart } from '../charts/bar_chart';
import { decimalText } from '../charts/chart_scale';
import { NoMeasurement } from '../history/no_measurement';

interface ControllerProps {
  controller: MeasurementDetailsController;
}

/** Of blood pressure, numbers are told of the upper value only. */
const isPressure = ({ lastMeasurement }: MeasurementDetailsController) =>
  lastMeasurement.dataTypeGroupCode === ManualDeviceTypeEnum.blp;

/** What they are about, where that isn't each measurement by itself. */
function meaningOfNumbers(controller: MeasurementDetailsController): TextKey | null {
  const { countedMeasurements: counted, lastMeasurement } = controller;
  if (isPressure(controller)) return 'measurementHistory.upperValue';
  if (!isPortion(lastMeasurement)) return null;
  const isWithoutToday = ofWholeDays(counted).length < counted.length;
  return isWithoutToday ? 'measurementHistory.daySumsWithoutToday' : 'measurementHistory.daySums';
}

/** What was measured in a period, in numbers. */
export function StatisticsMeasurementsWidget({ controller }: ControllerProps) {
  const texts = useLocalizations();
  const { countedMeasurements, indexGraph, firstDay, endDay, isJudged } = controller;
  const stats = MeasurementsStatsExtension.toStats(countedMeasurements, indexGraph);
  if (stats.count === 0) return <NoMeasurement />;
  // Nobody has measured on days that are still to come.
  const days = Math.max(1, differenceInCalendarDays(min([endDay, new Date()]), firstDay) + 1);
  const lines = {
    average: stats.mean.toFixed(2),
    standardDeviation: stats.standardDeviation.toFixed(2),
    maxValue: decimalText(stats.maximum),
    minValue: decimalText(stats.minimum),
    mediana: stats.median.toFixed(2),
    numberOfMeasurements: String(stats.count),
    averageOfMeasurements: (stats.count / days).toFixed(2),
  };
  const meaning = meaningOfNumbers(controller);
  return (
    <div className="flex flex-col gap-20 pb-30">
      {meaning && <p className="px-20 text-center">{texts.text(meaning)}</p>}
      <dl className="flex flex-col gap-12 px-20 text-readable-blue">
        {Object.entries(lines).map(([name, value]) => (
          <div key={name} className="flex justify-between gap-8">
            <dt className="font-semibold">
              {texts.text(`measurementHistory.${name as keyof typeof lines}`)}
            </dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      <div className="h-6 bg-main-blue/10" />
      {!isJudged && <p className="px-20 text-center">{texts.text('measurementHistory.notJudged')}</p>}
      <BarChartThresholdsWidget controller={controller} />
      <div className="h-6 bg-main-blue/10" />
      <BarChartAverageWidget controller={controller} />
    </div>
  );
}

const { criticallyLow, low, good, high, criticallyHigh } = MeasurementValueState;

const stateBars = [
  { state: criticallyLow, name: 'veryLow', color: AppColors.errorRed80 },
  { state: low, name: 'low', color: AppColors.alertYellow80 },
  { state: good, name: 'good', color: AppColors.goodGreen85 },
  { state: high, name: 'high', color: AppColors.alertYellow80 },
  { state: criticallyHigh, name: 'veryHigh', color: AppColors.errorRed80 },
] as const;

/** Between which bounds values are in a state: "[70.0 - 90.0]". */
function rangeOf(state: MeasurementValueState, bounds: ValueBounds | undefined): string {
  const [criticalLow, lowBound, highBound, criticalHigh] = bounds ?? [];
  // Where the critical bound is missing, the other one takes its place.
  const lowest = criticalLow ?? lowBound;
  const highest = criticalHigh ?? highBound;
  const between = (from?: number | null, to?: number | null) =>
    typeof from === 'number' && typeof to === 'number'
      ? `[${decimalText(from)} - ${decimalText(to)}]`
      : undefined;
  const below = (bound?: number | null) => (typeof bound === 'number' ? `<${decimalText(bound)}` : undefined);
  const above = (bound?: number | null) =>
    typeof bound === 'number' ? `${decimalText(bound)} >` : undefined;
  const ranges: Partial<Record<MeasurementValueState, string>> = {
    [criticallyLow]: below(lowest),
    [low]: between(criticalLow, lowBound),
    [good]: between(lowBound, highBound) ?? below(highBound) ?? above(lowBound),
    [high]: between(highBound, criticalHigh),
    [criticallyHigh]: above(highest),
  };
  return ranges[state] ?? '-';
}

/** How much of what was measured was too low, good and too high. */
function BarChartThresholdsWidget({ controller }: ControllerProps) {
  const texts = useLocalizations();
  const [touched, setTouched] = useState(-1);
  const { countedMeasurements, thresholds, shownValue, indexGraph, isJudged } = controller;
  const counts = MeasurementsGraphExtension.toThresholdsMap(countedMeasurements, thresholds, shownValue);
  const total = Math.max(
    1,
    [...counts.values()].reduce((sum, count) => sum + count, 0),
  );
  const valueName = isPressure(controller) && isJudged ? `${texts.text('manualMeasurementDialog.sys')} ` : '';
  return (
    <BarChart
      title={texts.text('measurementHistory.inTargetGraphTitle')}
      bars={stateBars.map(({ state, name, color }) => {
        const share = (counts.get(state)! / total) * 100;
        return {
          value: share,
          label: texts.text(`measurementHistory.${name}`),
          tooltip: [valueName + rangeOf(state, thresholds[indexGraph]), `${share.toFixed(1)}%`],
          color: color.css,
        };
      })}
      max={100}
      valueLabel={(value) => `${value} %`}
      touched={touched}
      onTouch={setTouched}
    />
  );
}

const hours = Array.from({ length: 24 / averagedHours }, (_, index) => index * averagedHours);

/** How high the values are in the morning, at noon and so on. */
function BarChartAverageWidget({ controller }: ControllerProps) {
  const texts = useLocalizations();
  const [touched, setTouched] = useState(-1);
  const averages = MeasurementsGraphExtension.toAverageMap(
    controller.countedMeasurements,
    controller.indexGraph,
  );
  const valueName = isPressure(controller) ? ` (${texts.text('manualMeasurementDialog.sys')})` : '';
  return (
    <BarChart
      title={texts.text('measurementHistory.averageDailyGraphTitle') + valueName}
      bars={hours.map((hour) => {
        const value = averages.get(hour);
        return {
          value: value ?? 0,
          label: String(hour),
          tooltip: value === undefined ? undefined : [`${hour}-${hour + 1}H`, value.toFixed(1)],
        };
      })}
      max={Math.max(1, ...averages.values())}
      touched={touched}
      onTouch={setTouched}
    />
  );
}

import type { ReactNode } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { sessionManager } from '@/core/session/session_manager';
import { AppImage } from '@/core/ui/app_image';
import { RoundButton } from '@/core/ui/round_button';
import { MeasurementConstants } from '@/resources/measurement_constants';
import * as Utils from '@/utils/utils';
import { momentOf } from '../../domain/history/measured_values';
import type { MeasurementDetailsController } from '../../domain/history/measurement_details.controller';
import { MeasurementsStatsExtension, Tendency } from '../../domain/history/measurements_stats_extension';
import { measurementName } from '../measurement_name';
import { valueText } from '../value_text';

/** By data type, for measurements that show one of their values at a time. */
const namesOfValues: Partial<Record<string, TextKey>> = {
  CALC: 'nutrition.add.form.calories',
  FAT: 'nutrition.add.form.fat',
  CARB: 'nutrition.add.form.carbs',
  PROT: 'nutrition.add.form.protein',
};

/** The latest value, and where the values of the period are heading. */
export function DetailsHeader({ controller }: { controller: MeasurementDetailsController }) {
  const texts = useLocalizations();
  const { lastMeasurement, shownValue } = controller;
  const { unit, dataTypeGroupCode, isNight } = lastMeasurement;
  const dataTypes = MeasurementConstants.dataTypeGroupMap[dataTypeGroupCode];
  const nameOfValue = namesOfValues[dataTypes?.[shownValue] ?? ''];
  return (
    <header className="relative flex items-center justify-between overflow-hidden px-16 pt-4 pb-44 text-alt-black">
      <AppImage
        asset="assets/images/path.svg"
        className="absolute inset-0 m-auto h-full w-full text-white/25"
      />
      <ValueArrow controller={controller} />
      <div className="relative grow text-center">
        <h1 className="flex items-center justify-center gap-8 font-bold text-24 leading-tight">
          {measurementName(lastMeasurement, texts)}
          <TendencyArrow controller={controller} />
        </h1>
        {sessionManager.selectedPatient && (
          <p className="font-semibold">{sessionManager.selectedPatient.name}</p>
        )}
        <p className="font-bold text-32 leading-tight">
          {valueText(lastMeasurement, shownValue)}
          {nameOfValue && <span className="font-normal text-20"> {texts.text(nameOfValue)}</span>}
        </p>
        <p>{isNight ? Utils.getMeasurementDateString(momentOf(lastMeasurement), texts) : unit}</p>
      </div>
      <ValueArrow controller={controller} isForward />
    </header>
  );
}

interface ValueArrowProps {
  controller: MeasurementDetailsController;
  isForward?: boolean;
}

/** Turns to another value of a measurement that has many. */
function ValueArrow({ controller, isForward }: ValueArrowProps): ReactNode {
  const texts = useLocalizations();
  if (!controller.isMultiGraph) return null;
  return (
    <span className={`relative ${isForward ? 'rotate-180' : ''}`}>
      <RoundButton
        asset="assets/images/left-arrow.svg"
        label={texts.text(`measurementHistory.${isForward ? 'nextValue' : 'previousValue'}`)}
        colors="bg-white/30"
        onTap={() => (isForward ? controller.selectNextIndexGraph() : controller.selectPreviousIndexGraph())}
      />
    </span>
  );
}

/** From an arrow that points to the left. */
const turns: Record<Tendency, string> = {
  [Tendency.rising]: 'rotate-135',
  [Tendency.steady]: 'rotate-180',
  [Tendency.falling]: 'rotate-225',
};

function TendencyArrow({ controller }: { controller: MeasurementDetailsController }) {
  const texts = useLocalizations();
  const { countedMeasurements, indexGraph, viewState } = controller;
  const tendency = MeasurementsStatsExtension.toTendency(countedMeasurements, indexGraph);
  return (
    <AppImage
      asset="assets/images/left-arrow.svg"
      className={`size-34 ${turns[tendency]} ${viewState === ViewState.idle ? '' : 'invisible'}`}
      label={texts.text(`measurementHistory.${tendency}`)}
    />
  );
}

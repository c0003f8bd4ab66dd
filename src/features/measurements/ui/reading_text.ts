import type { AppLocalizations } from '@/core/localization/app_localizations';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import { MeasurementValueState, stateNames, stateOfValues } from '@/models/measurement_value_state';
import { MeasurementConstants } from '@/resources/measurement_constants';
import * as Utils from '@/utils/utils';
import type { MeasurementThresholdModel } from '../data/measurement_threshold.model';
import { boundsForEach } from '../domain/thresholds';
import { groupName } from './measurement_name';
import { valuesText } from './value_text';

type Thresholds = readonly MeasurementThresholdModel[] | null;

export const groupOf = ({ dataType }: MeasurementDataModel) =>
  MeasurementConstants.inverseDataTypeGroupMap[dataType[0]] ?? '';

/** "Very high". Empty when no limit is known that says anything about the reading. */
export function judgementText(
  { data, dataType }: MeasurementDataModel,
  thresholds: Thresholds,
  texts: AppLocalizations,
) {
  const state = stateOfValues(data, boundsForEach(thresholds, dataType));
  return state === MeasurementValueState.unknown ? '' : texts.text(`summaryTab.${stateNames[state]}`);
}

/** "181/115", or the time asleep. */
export const readingValue = (reading: MeasurementDataModel) =>
  reading.hasSleepData ? reading.formattedTotalSleepTime : valuesText(reading.data, groupOf(reading));

/** "Blood pressure: 181/115 mmHg, Very high" */
export function readingText(reading: MeasurementDataModel, thresholds: Thresholds, texts: AppLocalizations) {
  const name = groupName(groupOf(reading), texts);
  const value = `${readingValue(reading)} ${Utils.getMeasurementDataUnit(reading.dataType[0], texts)}`;
  const judgement = judgementText(reading, thresholds, texts);
  return `${name && `${name}: `}${value.trim()}${judgement && `, ${judgement}`}`;
}

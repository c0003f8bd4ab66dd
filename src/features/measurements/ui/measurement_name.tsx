import { useLocalizations } from '@/core/domain/use_controller';
import type { AppLocalizations } from '@/core/localization/app_localizations';
import type { MeasurementModel } from '@/models/measurement.model';
import { MeasurementConstants } from '@/resources/measurement_constants';
import type { ManualEntry } from '../domain/manual_entry';
import { fieldsOf } from '../domain/manual_inputs';

/** What a group of data types is called; empty for one that nobody knows. */
export function groupName(groupCode: string, texts: AppLocalizations): string {
  const label = MeasurementConstants.getGridItemLabels(groupCode);
  return label && texts.text(`manualMeasurementDialog.${label}`);
}

/** Not every measurement has a name of its own. */
export const measurementName = (
  { name, dataTypeGroupCode }: Pick<MeasurementModel, 'name' | 'dataTypeGroupCode'>,
  texts: AppLocalizations,
) => name || groupName(dataTypeGroupCode, texts);

/** What one value of the measurement that is typed is called. */
export function valueName(entry: ManualEntry, position: number, texts: AppLocalizations) {
  const name = groupName(entry.selectedDevice?.modelName ?? '', texts);
  if (name && fieldsOf(entry).length === 1) return name;
  return texts.text(`measurementOcrScreen.${position === 0 ? 'firstValue' : 'secondValue'}`);
}

export const MeasurementName = ({ groupCode }: { groupCode: string }) =>
  groupName(groupCode, useLocalizations());

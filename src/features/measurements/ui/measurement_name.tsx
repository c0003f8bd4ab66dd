import { useLocalizations } from '@/core/domain/use_controller';
import { MeasurementConstants } from '@/resources/measurement_constants';

/** What a group of data types is called. */
export function MeasurementName({ groupCode }: { groupCode: string }) {
  const texts = useLocalizations();
  const label = MeasurementConstants.getGridItemLabels(groupCode);
  return label && texts.text(`manualMeasurementDialog.${label}`);
}

import type { AppLocalizations } from '@/core/localization/app_localizations';
import { type MeasurementGroup, measurementGroups } from '@/resources/measurement_groups';

const groups: readonly MeasurementGroup[] = Object.values(measurementGroups);

/** One value as it is, blood pressure as "120/80", sleep as the minutes asleep, light and deep. */
export function getMeasurementValue(values: readonly string[]) {
  if (values.length === 3) {
    const [light, deep] = values.map((value) => Number.parseInt(value, 10));
    return String(light + deep);
  }
  return values.length < 3 ? values.join('/') : '';
}

/** Empty when the data type has no unit. */
export function getMeasurementDataUnit(dataTypeCode: string, localizations: AppLocalizations) {
  const group = groups.find(({ dataTypes }) => dataTypes[0] === dataTypeCode);
  if (group?.unitKey) return localizations.text(`manualMeasurementDialog.${group.unitKey}`);
  return group?.unit ?? '';
}

/** "1h 35min", "2h" or "45min" */
export function formatMinutesToHoursAndMinutes(minutes: number) {
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60];
  if (hours === 0) return `${rest}min`;
  return rest === 0 ? `${hours}h` : `${hours}h ${rest}min`;
}

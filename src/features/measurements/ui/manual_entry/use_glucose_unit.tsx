import { useRef } from 'react';
import { appLocalizations } from '@/core/localization/app_localizations';
import { rootNavigator } from '@/core/navigation/navigator';
import { TwoAnswersDialog } from '@/core/ui/two_answers.dialog';
import type { ManualEntry } from '../../domain/manual_entry';
import { convertGlucose, isGlucoseUnitUnclear } from '../../domain/manual_inputs';

type GlucoseUnit = 'mgdL' | 'mmol/L';

/** Makes sure that a glucose is added in mg/dL, whatever the patient's meter shows. */
export function useGlucoseUnit(entry: ManualEntry) {
  /** A low one can be as small in mg/dL as others are in mmol/L. */
  const converted = useRef<string>(null);

  /** Asks where that is needed; answers whether the typed value can be added as it is. */
  async function isClear() {
    const [value] = entry.manualValues;
    if (!isGlucoseUnitUnclear(entry) || value === converted.current) return true;
    const unit = await askForUnit(value!);
    if (unit === 'mmol/L') {
      convertGlucose(entry);
      [converted.current] = entry.manualValues;
    }
    return unit === 'mgdL';
  }
  return { isClear };
}

function askForUnit(value: string) {
  const answer = (unit: GlucoseUnit) => ({
    value: unit,
    text: `${value} ${appLocalizations.text(`manualMeasurementDialog.${unit}`)}`,
  });
  return rootNavigator.showDialog<GlucoseUnit>(() => (
    <TwoAnswersDialog
      question={appLocalizations.text('manualMeasurementDialog.meterShows')}
      answers={[answer('mgdL'), answer('mmol/L')]}
    />
  ));
}

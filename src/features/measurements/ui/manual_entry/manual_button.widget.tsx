import { useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppImage } from '@/core/ui/app_image';
import type { MeasurementModel } from '@/models/measurement.model';
import { AddMeasurementController } from '../../domain/add_measurement.controller';
import { startEntry } from '../../domain/manual_inputs';
import { MeasurementController } from '../../domain/measurement.controller';
import { useAddMeasurement } from '../use_add_measurement';
import { AddManualMeasurementDialog, type EntryEnd } from './add_manual_measurement.dialog';
import { ChooseManualMeasurementDialog, type EntryWay } from './choose_manual_measurement.dialog';

/** Leads to typing a measurement, for those who may type one. */
export function ManualButtonWidget() {
  const { devices } = useAddMeasurement();
  const texts = useLocalizations();
  if (devices.manualDevices.length === 0) return null;
  return (
    <button
      type="button"
      className="flex min-h-68 w-full shrink-0 items-center justify-center gap-8 rounded-4 border border-main-blue/30 border-dashed bg-main-blue/15 font-semibold text-16 text-readable-blue"
      onClick={typeMeasurement}
    >
      <AppImage asset="assets/images/add.svg" className="size-24" />
      {texts.text('measurementScreen.manualMeasurement')}
    </button>
  );
}

/** Asks what was measured, then for its values; from there "back" leads to the first question again. */
async function typeMeasurement() {
  const { manualEntry } = getIt(AddMeasurementController);
  while (true) {
    const way = await rootNavigator.showDialog<EntryWay>(() => <ChooseManualMeasurementDialog />);
    if (!way) return;
    const type = manualEntry.selectedDevice?.modelName ?? '';
    const last = getIt(MeasurementController).getMeasurementByType(type);
    startEntry(manualEntry, last);
    const photographed = way === 'photograph' ? await photographDisplay(type, last) : null;
    const end = photographed ?? (await askForValues());
    if (end !== 'back') return;
  }
}

async function askForValues() {
  const end = await rootNavigator.showDialog<EntryEnd>(() => <AddManualMeasurementDialog />, {
    // A tap beside it must not lose what was typed.
    isDismissible: false,
  });
  getIt(AddMeasurementController).manualEntry.resetTagsValues();
  return end;
}

/** Null when the person would rather type the values. */
async function photographDisplay(type: string, last: MeasurementModel | null): Promise<EntryEnd | null> {
  const end = await rootNavigator.pushNamed('/measurement_ocr_screen', {
    dataTypeGroupKey: type,
    lastMeasurementKey: last,
  });
  return end === 'typing' ? null : (end ?? 'back');
}

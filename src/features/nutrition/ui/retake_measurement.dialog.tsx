import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { DialogCard } from '@/core/ui/dialog_card';
import { AddMeasurementController } from '@/features/measurements/domain/add_measurement.controller';
import { AddManualMeasurementDialog } from '@/features/measurements/ui/manual_entry/add_manual_measurement.dialog';
import { ManualDeviceTypeEnum } from '@/models/manual_device_type';
import * as Utils from '@/utils/utils';

/** Without a recent glucose there is no advice: leads to measuring it. */
export function RetakeMeasurementDialog() {
  const texts = useLocalizations();
  const route = useRoute();
  const [isOpening, setOpening] = useState(false);

  async function measure() {
    setOpening(true);
    await getIt(AddMeasurementController).getMeasurementDevices();
    // Whoever has closed the dialog meanwhile does something else now.
    if (route.isClosing) return;
    route.close();
    rootNavigator.pushNamed('/measurement_screen').catch(Utils.logFailure);
    await typeGlucose();
  }

  return (
    <DialogCard
      title={texts.text('nutrition.food.insulin.retake.title')}
      closesOnRight
      className="max-h-full"
    >
      <div className="flex min-h-0 flex-col gap-12 overflow-y-auto px-20 pb-12 text-center">
        <p className="font-semibold">{texts.text('nutrition.food.insulin.retake.message')}</p>
        <p>{texts.text('nutrition.food.insulin.retake.description')}</p>
      </div>
      <footer className="px-48 pt-4 pb-16">
        <AppButtonWidget
          text={texts.text('nutrition.food.insulin.retake.retakeValue')}
          isLoading={isOpening}
          onTap={() => void measure().catch(Utils.logFailure)}
        />
      </footer>
    </DialogCard>
  );
}

/** Whoever may not type a glucose stays on the screen below and measures with a device. */
async function typeGlucose() {
  const { devices, manualEntry } = getIt(AddMeasurementController);
  const index = devices.manualDevices.findIndex(({ modelName }) => modelName === ManualDeviceTypeEnum.glc);
  if (index < 0) return;
  manualEntry.setSelectedGridItemIndex(index);
  // An old value that is only confirmed would pass for a new one.
  manualEntry.clearManualValues();
  manualEntry.setManualMeasurementDate(null);
  await rootNavigator.showDialog(() => <AddManualMeasurementDialog />, { isDismissible: false });
  manualEntry.resetTagsValues();
}

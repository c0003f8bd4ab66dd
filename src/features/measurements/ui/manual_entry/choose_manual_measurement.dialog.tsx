import { useId } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { AppImage } from '@/core/ui/app_image';
import { DialogButton } from '@/core/ui/dialog_button';
import { DialogCard } from '@/core/ui/dialog_card';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { MeasurementConstants } from '@/resources/measurement_constants';
import { canBePhotographed } from '../../domain/manual_inputs';
import { MeasurementName } from '../measurement_name';
import { useAddMeasurement } from '../use_add_measurement';

/** How the values of the chosen kind come in. */
export type EntryWay = 'typing' | 'photograph';

/** Asks what was measured. */
export function ChooseManualMeasurementDialog() {
  const { devices, manualEntry } = useAddMeasurement();
  const texts = useLocalizations();
  const route = useRoute();
  const name = useId();
  const { selectedGridItemIndex } = manualEntry;
  const question = texts.text('manualMeasurementDialog.selectMeasurement');

  return (
    <DialogCard title={texts.text('manualMeasurementDialog.title')} className="h-470! max-h-full">
      <p className="pb-12 text-center">{question}</p>
      {devices.isUnknown ? (
        <LoadingIndicator className="grow" />
      ) : (
        <fieldset
          className="grid min-h-0 grow auto-rows-min grid-fit-92 gap-4 overflow-y-auto px-12 pb-12"
          aria-label={question}
        >
          {devices.manualDevices.map(({ idDevice, modelName }, index) => (
            <label
              key={idDevice}
              className="relative flex min-h-100 cursor-pointer flex-col py-6 items-center justify-center gap-4 rounded-8 bg-main-blue/15 text-center font-semibold text-13 text-readable-blue leading-tight has-checked:bg-readable-blue has-checked:text-white has-focus-visible:outline-2"
            >
              <input
                type="radio"
                className="sr-only"
                name={name}
                checked={index === selectedGridItemIndex}
                onChange={() => manualEntry.setSelectedGridItemIndex(index)}
              />
              <AppImage asset={MeasurementConstants.getIconFileName(modelName)} className="size-48" />
              <span className="line-clamp-2 w-full px-4 wrap-break-word">
                <MeasurementName groupCode={modelName} />
              </span>
            </label>
          ))}
        </fieldset>
      )}
      <footer className="flex border-dark-blue/15 border-t px-8">
        {canBePhotographed(manualEntry) && (
          <DialogButton
            text={texts.text('manualMeasurementDialog.photograph')}
            icon="assets/images/camera.svg"
            onTap={() => route.close('photograph' satisfies EntryWay)}
          />
        )}
        <span className="grow" />
        <DialogButton
          text={texts.text('manualMeasurementDialog.next')}
          icon="assets/images/right-arrow.svg"
          isIconLast
          enabled={selectedGridItemIndex !== -1}
          onTap={() => route.close('typing' satisfies EntryWay)}
        />
      </footer>
    </DialogCard>
  );
}

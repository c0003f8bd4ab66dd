import { GenericDeviceExtension } from '@/bluetooth/device_extensions';
import { useLocalizations } from '@/core/domain/use_controller';
import { CircleAuthorizedImage } from '@/core/ui/authorized_image';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { useAddMeasurement } from './use_add_measurement';

/** The device, and how much of its data has come. */
export function DeviceBeingRead() {
  const { deviceReader } = useAddMeasurement();
  const texts = useLocalizations();
  const { currentDevice, currentDeviceState, percentage, showMiBandAuthMessage } = deviceReader;
  const picture = GenericDeviceExtension.imageUrl(currentDevice, texts.currentLanguage);
  // A device switches itself off once it has delivered.
  const isConnected = currentDeviceState === 'connected' || currentDevice?.doneReading;
  const [state, preposition] = isConnected
    ? (['measurementScreen.reading', 'measurementScreen.from'] as const)
    : (['measurementScreen.connecting', 'measurementScreen.to'] as const);
  const name = currentDevice?.device.name ?? '';
  return (
    <div className="grid min-h-120 shrink-0 content-center justify-items-center gap-8 py-8" role="status">
      {picture ? (
        <CircleAuthorizedImage path={picture} size={72} isPerson={false} />
      ) : (
        <span className="size-72 rounded-72 bg-white" />
      )}
      <div className="flex items-center gap-12">
        {!isConnected && <LoadingIndicator size={20} strokeWidth={2} className="shrink-0" />}
        <p className="max-w-300 text-center">
          {showMiBandAuthMessage
            ? texts.text('measurementScreen.miBandAuthMessage')
            : `${texts.text(state)} ${texts.text(preposition)} ${name}`}
          {/* Nobody wants to hear a hundred steps. */}
          {!showMiBandAuthMessage && percentage !== null && <span aria-hidden="true"> ({percentage}%)</span>}
        </p>
      </div>
    </div>
  );
}

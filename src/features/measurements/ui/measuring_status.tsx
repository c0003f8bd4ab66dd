import { useLocalizations } from '@/core/domain/use_controller';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { DeviceBeingRead } from './device_being_read';
import { HindranceMessage, useHindrance } from './measuring_hindrance';
import { PairingLink } from './pairing_link';
import { useAddMeasurement } from './use_add_measurement';

/** Says what hinders finding devices and mends it, or how far finding and reading them has come. */
export function MeasuringStatus() {
  const { deviceReader, passiveMode, scanner } = useAddMeasurement();
  const texts = useLocalizations();
  const hindrance = useHindrance();
  if (!hindrance && deviceReader.isMeasuring && deviceReader.currentDevice) return <DeviceBeingRead />;
  if (!hindrance && !passiveMode) return <Searching />;
  return (
    <div className="grid min-h-120 shrink-0 content-center">
      {hindrance ? (
        <HindranceMessage {...hindrance} />
      ) : (
        <div className="grid justify-items-center gap-8 text-center text-readable-blue" role="status">
          <p>{texts.text('measurementScreen.passiveModeDescription')}</p>
          {scanner.needsPairing && <PairingLink />}
        </div>
      )}
    </div>
  );
}

function Searching() {
  const { scanner } = useAddMeasurement();
  const texts = useLocalizations();
  return (
    <div className="grid min-h-120 shrink-0 content-center justify-items-center gap-8" role="status">
      <div className="flex items-center gap-16">
        <LoadingIndicator className="shrink-0" />
        <p>{texts.text('measurementScreen.searching')}</p>
      </div>
      {scanner.needsPairing && <PairingLink />}
    </div>
  );
}

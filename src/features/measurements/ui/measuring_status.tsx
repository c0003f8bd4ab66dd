import { useLocalizations } from '@/core/domain/use_controller';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { MessageType } from '@/core/ui/message_type';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { DeviceBeingRead } from './device_being_read';
import { PairingLink } from './pairing_link';
import { StatusLink } from './status_link';
import { useAddMeasurement } from './use_add_measurement';

/** Says what hinders finding devices and mends it, or how far finding and reading them has come. */
export function MeasuringStatus() {
  const { scanner, deviceReader, passiveMode } = useAddMeasurement();
  const texts = useLocalizations();

  async function openSettings() {
    if (await platform.permissions.openSettings()) return;
    await Utils.showMessageDialog(texts.text('measurementScreen.openSettingsYourself'), MessageType.alert);
  }
  const allow = () =>
    scanner.isPermissionPermanentlyDenied ? openSettings() : scanner.checkScanningPermissions();

  if (!scanner.locationServiceEnabled) {
    return (
      <Message
        text={texts.text('measurementScreen.locationOffMessage')}
        link={texts.text('measurementScreen.locationActivate')}
        onTap={openSettings}
      />
    );
  }
  if (!scanner.bluetoothAvailable) {
    return (
      <Message
        text={texts.text('measurementScreen.bluetoothOffMessage')}
        link={texts.text('measurementScreen.bluetoothActivate')}
        onTap={openSettings}
      />
    );
  }
  if (passiveMode) return <Message text={texts.text('measurementScreen.passiveModeDescription')} />;
  if (!scanner.scanPermissionGranted) {
    return (
      <Message
        text={texts.text('measurementScreen.bluetoothPermissionsOffMessage')}
        link={texts.text('measurementScreen.givePermissions')}
        onTap={allow}
      />
    );
  }
  return deviceReader.isMeasuring ? <DeviceBeingRead /> : <Searching />;
}

interface MessageProps {
  text: string;
  link?: string;
  onTap?: () => Promise<unknown>;
}

const Message = ({ text, link, onTap }: MessageProps) => (
  <div className="grid h-120 shrink-0 content-center gap-8 text-center text-readable-blue" role="status">
    <p>{text}</p>
    {onTap && <StatusLink text={link!} onTap={onTap} />}
  </div>
);

function Searching() {
  const { scanner } = useAddMeasurement();
  const texts = useLocalizations();
  return (
    <div className="grid h-120 shrink-0 content-center justify-items-center gap-8" role="status">
      <div className="flex items-center gap-16">
        <LoadingIndicator className="shrink-0" />
        <p>{texts.text('measurementScreen.searching')}</p>
      </div>
      {scanner.needsPairing && <PairingLink />}
    </div>
  );
}

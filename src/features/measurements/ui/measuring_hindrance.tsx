import { useLocalizations } from '@/core/domain/use_controller';
import { MessageType } from '@/core/ui/message_type';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { StatusLink } from './status_link';
import { useAddMeasurement } from './use_add_measurement';

interface Hindrance {
  text: string;
  /** Names what mends it. */
  link: string;
  onTap: () => Promise<unknown>;
}

/** What keeps devices from being found. */
export function useHindrance(): Hindrance | null {
  const { scanner } = useAddMeasurement();
  const texts = useLocalizations();

  async function openSettings() {
    if (await platform.permissions.openSettings()) return;
    await Utils.showMessageDialog(texts.text('measurementScreen.openSettingsYourself'), MessageType.alert);
  }

  if (!scanner.locationServiceEnabled) {
    return {
      text: texts.text('measurementScreen.locationOffMessage'),
      link: texts.text('measurementScreen.locationActivate'),
      onTap: openSettings,
    };
  }
  if (!scanner.bluetoothAvailable) {
    return {
      text: texts.text('measurementScreen.bluetoothOffMessage'),
      link: texts.text('measurementScreen.bluetoothActivate'),
      onTap: openSettings,
    };
  }
  if (!scanner.scanPermissionGranted) {
    return {
      text: texts.text('measurementScreen.bluetoothPermissionsOffMessage'),
      link: texts.text('measurementScreen.givePermissions'),
      onTap: async () =>
        scanner.isPermissionPermanentlyDenied ? openSettings() : scanner.checkScanningPermissions(),
    };
  }
  return null;
}

/** Says what hinders, and offers to mend it. */
export const HindranceMessage = ({ text, link, onTap }: Hindrance) => (
  <div className="grid gap-8 text-center text-readable-blue" role="status">
    <p>{text}</p>
    <StatusLink text={link} onTap={onTap} />
  </div>
);

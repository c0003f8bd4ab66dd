import { useLocalizations } from '@/core/domain/use_controller';
import { MessageType } from '@/core/ui/message_type';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { StatusLink } from './status_link';
import { useAddMeasurement } from './use_add_measurement';

interface Hindrance {
  text: string;
  /** What mends it, if anything does. */
  remedy?: { text: string; onTap: () => unknown };
}

/** What keeps devices from being found. */
export function useHindrance(): Hindrance | null {
  const controller = useAddMeasurement();
  const { devices, scanner } = controller;
  const texts = useLocalizations();

  async function openSettings() {
    if (await platform.permissions.openSettings()) return;
    await Utils.showMessageDialog(texts.text('measurementScreen.openSettingsYourself'), MessageType.alert);
  }

  // Nothing can be typed then either.
  if (devices.areMissing) {
    return {
      text: texts.text('measurementScreen.noDevices'),
      remedy: { text: texts.text('homeScreen.retry'), onTap: () => controller.loadAgain() },
    };
  }
  if (!scanner.hasBluetooth) return { text: texts.text('measurementScreen.noBluetooth') };
  if (!scanner.locationServiceEnabled) {
    return {
      text: texts.text('measurementScreen.locationOffMessage'),
      remedy: { text: texts.text('measurementScreen.locationActivate'), onTap: openSettings },
    };
  }
  if (!scanner.bluetoothAvailable) {
    return {
      text: texts.text('measurementScreen.bluetoothOffMessage'),
      remedy: { text: texts.text('measurementScreen.bluetoothActivate'), onTap: openSettings },
    };
  }
  if (!scanner.scanPermissionGranted) {
    const ask = () => scanner.checkScanningPermissions();
    return {
      text: texts.text('measurementScreen.bluetoothPermissionsOffMessage'),
      remedy: {
        text: texts.text('measurementScreen.givePermissions'),
        onTap: scanner.isPermissionPermanentlyDenied ? openSettings : ask,
      },
    };
  }
  return null;
}

/** Says what hinders, and offers to mend it. */
export const HindranceMessage = ({ text, remedy }: Hindrance) => (
  <div className="grid gap-8 text-center text-readable-blue" role="status">
    <p>{text}</p>
    {remedy && <StatusLink {...remedy} />}
  </div>
);

import { ChangeNotifier } from '@/core/domain/change_notifier';

/** Looks for the person's devices while a visit lasts. */
export class DeviceScanner extends ChangeNotifier {
  isScanning = false;
  bluetoothAvailable = false;
  locationServiceEnabled = false;
  scanPermissionGranted = false;
  /** The phone asks no more: only its settings help. */
  isPermissionPermanentlyDenied = false;

  /** Reads the phone's location switch again. */
  async isLocationServiceEnabled(): Promise<boolean> {
    return this.locationServiceEnabled;
  }

  /** Explains what the permissions are for, and then asks for them. */
  async checkScanningPermissions(): Promise<boolean> {
    return this.scanPermissionGranted;
  }
}

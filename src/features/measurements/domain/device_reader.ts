import type { GenericDeviceModel } from '@/bluetooth/generic_device.model';
import { ChangeNotifier } from '@/core/domain/change_notifier';

export type ConnectionState = 'connected' | 'disconnected';

/** Reads the devices that were found, one after the other. */
export class DeviceReader extends ChangeNotifier {
  /** Those that have been read, then the one that is being read, then those that wait. */
  foundDevices: readonly GenericDeviceModel[] = [];
  currentDeviceIndex = 0;
  isMeasuring = false;
  /** How much of the device's data has been read, from 0 to 100; null for a device that does not tell. */
  percentage: number | null = null;
  /** The person has to confirm the pairing on the fitness band. */
  showMiBandAuthMessage = false;
  private readonly connectionStates = new Map<string, ConnectionState>();

  get currentDevice(): GenericDeviceModel | null {
    return this.foundDevices[this.currentDeviceIndex] ?? null;
  }

  get currentDeviceState(): ConnectionState {
    return this.getDeviceState(this.currentDeviceIndex);
  }

  getDeviceState(index: number): ConnectionState {
    const remoteId = this.foundDevices[index]?.device.remoteId ?? '';
    return this.connectionStates.get(remoteId) ?? 'disconnected';
  }
}

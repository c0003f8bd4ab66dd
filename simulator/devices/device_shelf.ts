import { ChangeNotifier } from '@/core/domain/change_notifier';
import type { EmulatedDevice } from './emulated_device';

/** The devices on the desk, in reach of every phone there. */
export class DeviceShelf extends ChangeNotifier {
  private readonly all = new Map<string, EmulatedDevice>();

  get devices(): readonly EmulatedDevice[] {
    return [...this.all.values()];
  }

  find(remoteId: string) {
    return this.all.get(remoteId);
  }

  /** Answers the function that takes the device away again. */
  add(device: EmulatedDevice): () => void {
    if (this.all.has(device.remoteId)) throw new Error(`There is a device ${device.remoteId} already`);
    this.all.set(device.remoteId, device);
    const stop = device.addListener(() => this.notifyListeners());
    this.notifyListeners();
    return () => {
      stop();
      this.all.delete(device.remoteId);
      this.notifyListeners();
    };
  }
}

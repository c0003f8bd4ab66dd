import type { GenericDeviceModel } from '@/bluetooth/generic_device.model';

/** After this, somebody has measured with the device again. */
const doubtfulMs = 2 * 60_000;

/**
 * A carer may leave one patient while the device is still being read, and open the next: the device then tells its reading
 * there.
 */
export class InterruptedReading {
  private last: { remoteId: string; patientId: number; at: number; isTold: boolean } | null = null;

  note({ device }: GenericDeviceModel, patientId: number) {
    this.last = { remoteId: device.remoteId, patientId, at: Date.now(), isTold: false };
  }

  /** Whether what the device tells now may be somebody else's. The first time, `warn` is called. */
  mayBeOthers({ device }: GenericDeviceModel, patientId: number, warn: () => void) {
    const { last } = this;
    if (!last || last.remoteId !== device.remoteId || last.patientId === patientId) return false;
    if (Date.now() - last.at > doubtfulMs) return false;
    if (!last.isTold) warn();
    last.isTold = true;
    return true;
  }
}

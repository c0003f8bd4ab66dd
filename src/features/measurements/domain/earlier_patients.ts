import type { GenericDeviceModel } from '@/bluetooth/generic_device.model';

const minuteMs = 60_000;
/** After this, somebody has measured with the device again. */
const doubtfulMs = 2 * minuteMs;
/** A device that goes on telling need not be used again: it may still be on the patient before. */
const stillWornMs = 15 * minuteMs;

interface Use {
  readonly remoteId: string;
  readonly patientId: number;
  readonly doubtfulMs: number;
  /** When its visit ended; null while it lasts. */
  readonly end: number | null;
}

const isDoubtful = ({ end, doubtfulMs }: Use) => end === null || Date.now() - end <= doubtfulMs;

/**
 * For whom devices were read lately. A carer may leave one patient while a device is still being read, or worn, and open the
 * next: the device then tells its reading there.
 */
export class EarlierPatients {
  private uses: readonly Use[] = [];
  /** The devices of which the person has been warned in this visit. */
  private readonly warned = new Set<string>();

  /** The device tells a reading of this patient, or will tell it in the next visit. */
  note({ device: { remoteId }, goesOnTelling }: GenericDeviceModel, patientId: number) {
    const others = this.uses.filter((use) => use.remoteId !== remoteId || use.patientId !== patientId);
    const use = { remoteId, patientId, doubtfulMs: goesOnTelling ? stillWornMs : doubtfulMs, end: null };
    this.uses = [...others.filter(isDoubtful), use];
  }

  endVisit() {
    const end = Date.now();
    this.uses = this.uses.map((use) => ({ ...use, end: use.end ?? end }));
    this.warned.clear();
  }

  /** Whether what the device tells now may be somebody else's. The first time in a visit, `warn` is called. */
  mayBeOthers({ device: { remoteId } }: GenericDeviceModel, patientId: number, warn: () => void) {
    const isOthers = (use: Use) =>
      use.remoteId === remoteId && use.patientId !== patientId && isDoubtful(use);
    if (!this.uses.some(isOthers)) return false;
    if (!this.warned.has(remoteId)) warn();
    this.warned.add(remoteId);
    return true;
  }

  /** Whether the person has been warned of the device with this address, written without colons. */
  hasWarnedOf(mac: string) {
    return [...this.warned].some((remoteId) => remoteId.replaceAll(':', '') === mac);
  }
}

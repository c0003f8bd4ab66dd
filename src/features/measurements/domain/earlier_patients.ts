import type { GenericDeviceModel } from '@/bluetooth/generic_device.model';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';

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

/** The uses of the last visit: the background service learns from them which devices may still be on somebody else. */
const usesKey = 'lastDeviceUses';

const isDoubtful = ({ end, doubtfulMs }: Use) => end === null || Date.now() - end <= doubtfulMs;

const isOf = (mac: string, remoteId: string) => remoteId.replaceAll(':', '') === mac;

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
    const uses = this.uses.filter(isDoubtful);
    if (uses.length > 0) platform.preferences.set(usesKey, JSON.stringify(uses)).catch(Utils.logFailure);
  }

  /** Whether somebody else may be wearing the device with this address, written without colons. */
  isWornByOthers(mac: string, patientId: number) {
    const uses: readonly Use[] = JSON.parse(platform.preferences.get<string>(usesKey) ?? '[]');
    return uses.some((use) => isOf(mac, use.remoteId) && use.patientId !== patientId && isDoubtful(use));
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
    return [...this.warned].some((remoteId) => isOf(mac, remoteId));
  }
}

import { platform } from '@/platform/platform';

export type DeviceNotes = Readonly<Record<string, number>>;

/** The notes of every device, by its address, as one JSON text. */
const memoriesKey = 'deviceMemories';

/** These are preferences of their own too, which say what the device that was read last has told. */
const formerKeys = [
  'miBand3LastReadingDate',
  'miBand6LastReadingDate',
  'miBand7LastReadingDate',
  'miBand8LastReadingDate',
  'miBand8LastSleepReadingDate',
  'foraDM30LastDateKey',
  'foraDM30LastValueKey',
  'foraGD82LastDateKey',
  'foraGD82LastValueKey',
];

/**
 * A logout keeps these. What devices have told already would otherwise come again as a new measurement, even of
 * somebody else.
 */
export const deviceMemoryKeys = [memoriesKey, ...formerKeys];

/** What the phone remembers of one device from run to run, such as how far it has told what it noted. */
export class DeviceMemory {
  /** The address is written without colons. */
  constructor(private readonly mac: string) {}

  /** The background service may have read the same device: a run begins with this. */
  reload() {
    return platform.preferences.reload();
  }

  /** What was remembered when there was no memory for each device counts until one of them has been read. */
  get(key: string): number | undefined {
    const memories = readMemories();
    const isOfDevices = Object.values(memories).some((notes) => key in notes);
    return isOfDevices ? memories[this.mac]?.[key] : platform.preferences.get<number>(key);
  }

  /** All of it at once, beside what is remembered already. */
  async set(notes: DeviceNotes) {
    await this.reload();
    const memories = readMemories();
    const changed = { ...memories, [this.mac]: { ...memories[this.mac], ...notes } };
    await platform.preferences.set(memoriesKey, JSON.stringify(changed));
    for (const key of formerKeys) if (key in notes) await platform.preferences.set(key, notes[key]);
  }
}

const readMemories = (): Record<string, DeviceNotes> =>
  JSON.parse(platform.preferences.get<string>(memoriesKey) ?? '{}');

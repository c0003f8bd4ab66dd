import { addMinutes } from 'date-fns';
import type { SleepPeriod } from '../../generic_device.model';
import { ByteReader } from '../../utils/byte_utils';
import type { XiaomiActivityFileId } from './activity_file_id';

export interface Night {
  wakeUp: Date;
  /** One follows the other, up to the end of the night. */
  periods: readonly SleepPeriod[];
}

type Stage = Omit<SleepPeriod, 'end'>;

const stageNames: Record<number, string | undefined> = { 0: 'AWAKE', 1: 'LIGHT', 2: 'DEEP', 3: 'REM' };
const unknownStage = 'SLEEPING';

const highestVersion = 4;

const packetMarker = 0xfffcfafb;
const packetHeaderLength = 17;
const stagesPacket = 17;
/** Packets of these kinds end with their header, whatever length it tells. */
const packetsWithoutContent = [2, 3, 9, 12, 13, 14, 15];

export function nightIn({ version }: XiaomiActivityFileId, content: Uint8Array): Night {
  if (version > highestVersion) throw new RangeError(`Unknown sleep details version ${version}`);
  const reader = new ByteReader(content, true);
  const flags = reader.getInt8();
  reader.getInt8();
  const bedTime = readDate(reader, 4);
  const wakeUp = readDate(reader, 4);
  if (version === 4) reader.getInt8();
  skipSamples(reader, version, flags);
  const stages = readStages(reader).filter(({ start }) => start < wakeUp);
  if (stages.length === 0) stages.push({ start: bedTime, stage: unknownStage });
  const periods = stages.map((stage, index) => ({ ...stage, end: stages[index + 1]?.start ?? wakeUp }));
  return { wakeUp, periods };
}

const readDate = (reader: ByteReader, length: number) => new Date(reader.getInt(length) * 1000);

/** What was measured during the night: heart rates, oxygen and how loud the wearer snored. */
function skipSamples(reader: ByteReader, version: number, flags: number) {
  const highestFlag = version === 4 ? 0x10 : 0x20;
  const lengths = version < 3 ? [1, 1] : [1, 1, 4];
  for (const [index, length] of lengths.entries()) {
    if (!(flags & (highestFlag >> index))) continue;
    reader.getInt16();
    const count = reader.getInt16();
    if (count > 0) reader.getBytes((version > 1 ? 4 : 0) + count * length);
  }
}

/** Where the file breaks off, the last stage that was read lasts until the wearer wakes up. */
function readStages(reader: ByteReader): Stage[] {
  let stages: Stage[] = [];
  while (reader.bytes.length - reader.position >= packetHeaderLength) {
    if (reader.getInt32() !== packetMarker) {
      reader.position -= 3;
      continue;
    }
    reader.getInt8();
    let start = readDate(reader, 8);
    reader.getInt8();
    const kind = reader.getInt8();
    const [high, low] = reader.getBytes(2);
    if (packetsWithoutContent.includes(kind)) continue;
    const length = Math.min(256 * high + low, reader.bytes.length - reader.position);
    const entries = new ByteReader(reader.getBytes(length), false);
    if (kind !== stagesPacket) continue;
    while (entries.bytes.length - entries.position >= 2) {
      const entry = entries.getInt16();
      // The band has thought better of it, and begins anew.
      if (stages.length > 0 && start < stages[stages.length - 1].start) stages = [];
      stages.push({ start, stage: stageNames[entry >> 12] ?? unknownStage });
      start = addMinutes(start, entry & 0x0fff);
    }
  }
  return stages;
}

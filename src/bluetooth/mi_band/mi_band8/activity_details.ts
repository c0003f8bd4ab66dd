import { addMinutes } from 'date-fns';
import { ByteReader } from '../../utils/byte_utils';
import type { XiaomiActivityFileId } from './activity_file_id';

/** What the band has noted of a minute: steps, heart rate and oxygen. What it has not measured is 0. */
export interface NotedMinute {
  start: Date;
  BSC: number;
  BHR: number;
  BSO: number;
}

/** By the version of the format, in bytes. */
const headerLengths: Record<number, number | undefined> = { 1: 4, 2: 4, 3: 5 };

/** Of the groups that make up a minute, in bytes; the last two came with version 3. */
const groupWidths = [2, 1, 1, 2, 1, 1, 2, 1, 1];
const group = { steps: 0, heartRate: 4, oxygen: 7 };

/** The header has four bits for each group: whether it is there, and which of its contents count. */
const isPresent = 8;
const hasFirst = 4;
const hasSecond = 2;
const hasThird = 1;

/** In the steps: another byte follows the last group. */
const hasExtraGroup = 0x4000;

/** Fails where the file breaks off; what came before it counts. */
export function* minutesIn(
  { version, timestamp }: XiaomiActivityFileId,
  content: Uint8Array,
): Generator<NotedMinute> {
  const headerLength = headerLengths[version];
  if (!headerLength) throw new RangeError(`Unable to parse daily details version ${version}`);
  const reader = new ByteReader(content, true);
  const header = [...reader.getBytes(headerLength)].flatMap((byte) => [byte >> 4, byte & 0x0f]);
  const widths = version < 3 ? groupWidths.slice(0, -2) : groupWidths;
  const readGroup = (width: number, index: number) => (header[index] & isPresent ? reader.getInt(width) : 0);
  for (let start = timestamp; reader.position < content.length; start = addMinutes(start, 1)) {
    const { position } = reader;
    const groups = widths.map(readGroup);
    const fieldOf = (index: number, flag: number) => (header[index] & flag ? (groups[index] ?? 0) : 0);
    if (fieldOf(group.steps, hasSecond) & hasExtraGroup) readGroup(1, widths.length);
    if (reader.position === position) throw new RangeError('The header describes no groups');
    yield {
      start,
      BSC: fieldOf(group.steps, hasThird) & 0x3fff,
      BHR: fieldOf(group.heartRate, hasFirst),
      BSO: fieldOf(group.oxygen, hasFirst),
    };
  }
}

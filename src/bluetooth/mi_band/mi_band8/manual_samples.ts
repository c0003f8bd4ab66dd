import { ByteReader } from '../../utils/byte_utils';

/** Something that the wearer had measured. */
export interface Sample {
  code: 'BHR' | 'BSO';
  value: number;
  time: Date;
}

const codes: Record<number, Sample['code'] | undefined> = { 1: 'BHR', 2: 'BSO' };
/** In bytes, of values that nobody reads. Those of the other kinds take one or two. */
const otherWidths: Record<number, number | undefined> = { 4: 4, 5: 6 };
const highestKind = 5;

/** Between the samples of one measurement, at most. */
const pauseMs = 60_000;

/** The band notes how a value settles: the last sample of each measurement counts. */
export function* measuredIn(content: Uint8Array): Generator<Sample> {
  const latest = new Map<Sample['code'], Sample>();
  for (const sample of samplesIn(content)) {
    const previous = latest.get(sample.code);
    if (previous && sample.time.getTime() - previous.time.getTime() > pauseMs) yield previous;
    latest.set(sample.code, sample);
  }
  yield* latest.values();
}

function* samplesIn(content: Uint8Array): Generator<Sample> {
  const reader = new ByteReader(content, true);
  reader.getInt8();
  while (reader.position < content.length) {
    const time = new Date(reader.getInt32() * 1000);
    const form = reader.getInt8();
    const kind = form & 0x0f;
    if (kind === 0 || kind > highestKind) throw new RangeError(`Unknown manual sample type ${kind}`);
    const value = reader.getInt(otherWidths[kind] ?? (form >> 4 === 2 ? 2 : 1));
    const code = codes[kind];
    if (code && isPlausible[code](value)) yield { code, value, time };
  }
}

/** Bands note other values when they have measured nothing. */
export const isPlausible = {
  BHR: (rate: number) => rate > 20 && rate < 200,
  BSO: (percent: number) => percent > 20 && percent <= 100,
};

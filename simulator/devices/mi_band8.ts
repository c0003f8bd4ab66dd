import { isToday, subMinutes } from 'date-fns';
import type { Characteristic } from '@/platform/bluetooth/bluetooth_central';
import { lowAndHigh, standard } from './bytes';
import { EmulatedDevice, gattService } from './emulated_device';
import {
  type BandFile,
  type Minute,
  minuteFiles,
  type Night,
  type Sample,
  sampleFiles,
  sleepFile,
} from './mi_band8_notes';
import { agreedOn, decrypt, encrypt, field, fieldAt, fieldsOf, proofOf } from './mi_band8_wire';
import { walkOf } from './noting_band';

const at = (number: string): Characteristic => ({
  service: standard('fe95'),
  characteristic: standard(number),
});
const toPhone = at('0051');
const fromPhone = at('0052');
const filesToPhone = at('0053');

const frameLength = 244;
/** Longer files go out in parts. */
const partLength = 3000;

/** What the phone says when a frame, an announcement or all chunks have arrived. */
const ack = { single: [0, 0, 3, 0], start: [0, 0, 1, 1], end: [0, 0, 1, 0] };
const refusal = [0, 0, 3, 5];

const minutesOfWalking = 60;

type Bytes = readonly number[];

/** A payload, and where it goes out. */
type Answer = readonly [channel: Characteristic, payload: Bytes];

interface Notes {
  minutes?: readonly Minute[];
  samples?: readonly Sample[];
  nights?: readonly Night[];
}

const random = () => Array.from({ length: 16 }, () => Math.floor(Math.random() * 256));

/**
 * A fitness band with a key of its own, which the server knows. It talks only to a phone that has the key, goes on
 * only when the phone has acknowledged what came before, and tells its notes as often as it is asked.
 */
export class MiBand8 extends EmulatedDevice<'sleep' | 'steps' | 'pulse' | 'oxygen'> {
  name = 'Mi Band 8';
  reading = { sleep: 420, steps: 4200, pulse: 71, oxygen: 97 };
  readonly units = { sleep: 'min', steps: 'steps', pulse: '/min', oxygen: '%' };
  key: Bytes = Array.from({ length: 16 }, (_, index) => 0x80 + index);
  files: readonly BandFile[] = [];
  /** Some bands are content to know the phone. */
  encrypts = true;
  /** What the phone has set it to, in local time. */
  clock: readonly number[] | null = null;
  protected readonly services = [
    gattService(toPhone.service, {
      [toPhone.characteristic]: ['notify', 'writeWithoutResponse'],
      [fromPhone.characteristic]: ['notify', 'writeWithoutResponse'],
      [filesToPhone.characteristic]: ['notify', 'writeWithoutResponse'],
      [at('0055').characteristic]: ['notify', 'writeWithoutResponse'],
    }),
  ];
  private nonces: { phone: Bytes; band: Bytes } | null = null;
  private session: ReturnType<typeof agreedOn> | null = null;
  /** The phone has proved that it knows the key. */
  private isTrusting = false;
  /** What the phone has to acknowledge before the band goes on. */
  private readonly awaited = new Map<string, () => void>();

  /** A night and a walk that has just ended, after which the wearer has had pulse and oxygen measured. */
  override measure(reading: Partial<typeof this.reading> = {}) {
    const { sleep, steps, pulse, oxygen } = { ...this.reading, ...reading };
    const now = new Date();
    const wakeUp = subMinutes(now, minutesOfWalking);
    const asleep = Array.from({ length: sleep }, (_, minute): Minute => {
      const isMeasured = minute % 30 === 0;
      return { steps: 0, pulse: isMeasured ? pulse - 12 : 0, oxygen: isMeasured ? oxygen - 1 : 0 };
    });
    const walking = walkOf(
      steps,
      (ofMinute): Minute => ({ steps: ofMinute, pulse: pulse + 20, oxygen: 0 }),
      minutesOfWalking,
    );
    this.note({
      minutes: [...asleep, ...walking],
      samples: [{ time: now, pulse, oxygen }],
      nights: sleep > 0 ? [{ bedTime: subMinutes(wakeUp, sleep), wakeUp, stages: stagesOf(sleep) }] : [],
    });
    super.measure(reading);
  }

  /** In place of what it noted before. The last of the minutes has just ended. */
  note({ minutes = [], samples = [], nights = [] }: Notes) {
    this.files = [...minuteFiles(minutes, new Date()), ...sampleFiles(samples), ...nights.map(sleepFile)];
  }

  override disconnected() {
    this.nonces = null;
    this.session = null;
    this.isTrusting = false;
    this.awaited.clear();
    super.disconnected();
  }

  protected override answerWrite({ characteristic }: Characteristic, bytes: number[]) {
    const [, , operation, form, ...content] = bytes;
    if (operation !== 2) this.awaited.get(`${characteristic} ${bytes}`)?.();
    else if (characteristic === fromPhone.characteristic) void this.take(form, content);
  }

  private async take(form: number, content: Bytes) {
    const answers = this.answersTo(form, content);
    await this.notify(fromPhone, answers ? ack.single : refusal);
    for (const [channel, payload] of answers ?? []) await this.tell(channel, payload);
  }

  /** Null for what the band does not accept. */
  private answersTo(form: number, content: Bytes): readonly Answer[] | null {
    try {
      const command = this.isEncrypting ? this.decrypted(form, content) : form === 2 && content;
      if (!command) return null;
      return this.isTrusting ? this.serve(command) : this.meet(command);
    } catch {
      return null;
    }
  }

  private get isEncrypting() {
    return this.isTrusting && this.encrypts;
  }

  private decrypted(form: number, [first, second, ...encrypted]: Bytes) {
    return form === 1 && first === 0 && second === 0 && decrypt(this.session!.fromPhone, encrypted);
  }

  /** Until both have proved that they know the key. */
  private meet(command: Bytes): readonly Answer[] | null {
    const kind = kindOf(command);
    if (kind === '1/26') {
      const phone = fieldAt(command, 3, 30, 1) as Bytes;
      if (phone.length !== 16) return null;
      const band = random();
      this.nonces = { phone, band };
      this.session = agreedOn(this.key, phone, band);
      const proof = proofOf(this.session.toPhone.key, band, phone);
      return [[toPhone, commandOf(1, 26, field(3, field(31, [...field(1, band), ...field(2, proof)])))]];
    }
    if (kind !== '1/27' || !this.nonces || !this.session) return null;
    const { phone, band } = this.nonces;
    const proof = proofOf(this.session.fromPhone.key, phone, band);
    const description = decrypt(this.session.fromPhone, fieldAt(command, 3, 32, 2) as Bytes);
    const isKnown = String(fieldAt(command, 3, 32, 1)) === String(proof);
    this.isTrusting = isKnown && description !== null && fieldsOf(description).size === 5;
    if (this.isEncrypting) return [[toPhone, commandOf(1, 27)]];
    return [[toPhone, commandOf(1, 5, field(3, field(8, this.isTrusting ? 1 : 2)))]];
  }

  private serve(command: Bytes): readonly Answer[] | null {
    const kind = kindOf(command);
    if (kind === '2/3') {
      const clock = fieldAt(command, 4, 4) as Bytes;
      const [date, time] = [1, 2].map((no) => [...fieldsOf(fieldAt(clock, no) as Bytes).values()]);
      this.clock = [...date, ...time] as number[];
      return [];
    }
    if (kind === '8/1' && fieldAt(command, 10, 5, 1) === 0) {
      const ids = this.files.filter(({ start }) => isToday(start)).flatMap(({ id }) => id);
      return [[toPhone, commandOf(8, 1, field(10, field(2, ids)))]];
    }
    if (kind === '8/2') {
      const ids = this.files.filter(({ start }) => !isToday(start)).flatMap(({ id }) => id);
      return [[toPhone, commandOf(8, 2, field(10, field(2, ids)))]];
    }
    const wanted = kind === '8/3' && String(fieldAt(command, 10, 2));
    const file = this.files.find(({ id }) => String(id) === wanted);
    return file ? partsOf(file.bytes).map((part) => [filesToPhone, part]) : null;
  }

  /** Files always come in chunks, commands only when they are long. */
  private async tell(channel: Characteristic, plain: Bytes) {
    const payload = this.isEncrypting ? encrypt(this.session!.toPhone, plain) : plain;
    if (channel !== filesToPhone && payload.length <= frameLength - 4) {
      return this.notifyUntil(ack.single, channel, [0, 0, 2, this.isEncrypting ? 1 : 2, ...payload]);
    }
    const chunks = cut(payload, frameLength - 2);
    const announcement = [0, 0, 0, this.isEncrypting ? 1 : 0, ...lowAndHigh(chunks.length)];
    await this.notifyUntil(ack.start, channel, announcement);
    const frames = chunks.map((chunk, index) => [...lowAndHigh(index + 1), ...chunk]);
    for (const frame of frames.slice(0, -1)) await this.notify(channel, frame);
    await this.notifyUntil(ack.end, channel, frames[frames.length - 1]);
  }

  private async notifyUntil(acknowledged: Bytes, channel: Characteristic, frame: number[]) {
    const key = `${channel.characteristic} ${acknowledged}`;
    const arrival = new Promise<void>((resolve) => this.awaited.set(key, resolve));
    await this.notify(channel, frame);
    await arrival;
    this.awaited.delete(key);
  }
}

const commandOf = (kind: number, subkind: number, content: Bytes = []) => [
  ...field(1, kind),
  ...field(2, subkind),
  ...content,
];

const kindOf = (command: Bytes) => `${fieldAt(command, 1)}/${fieldAt(command, 2)}`;

const cut = (bytes: Bytes, length: number) =>
  Array.from({ length: Math.ceil(bytes.length / length) }, (_, index) =>
    bytes.slice(index * length, (index + 1) * length),
  );

/** Each says how many there are, and which it is. */
const partsOf = (bytes: Bytes) =>
  cut(bytes, partLength).map((part, index, parts) => [
    ...lowAndHigh(parts.length),
    ...lowAndHigh(index + 1),
    ...part,
  ]);

/** Sleep goes up and down. */
function stagesOf(minutes: number): Night['stages'] {
  const cycle = [
    [1, 30],
    [2, 35],
    [3, 24],
    [0, 1],
  ] as const;
  const stages: (readonly [number, number])[] = [];
  for (let left = minutes; left > 0; left -= stages[stages.length - 1][1]) {
    const [stage, length] = cycle[stages.length % cycle.length];
    stages.push([stage, Math.min(length, left)]);
  }
  return stages;
}

/*
 * Plays a fitness band that a phone must unlock before it can set it or fetch its notes. Writes to
 * one channel are gathered into messages, which first agree on a session key and then check a
 * proof; only after that are settings and control commands heeded. A fetch runs in a fixed order:
 * the phone asks from a date, the band announces how much it has, the phone starts the transfer
 * and acknowledges it before it may ask again. What differs between models sits in the forms and
 * in protected methods that a subclass can replace.
 */
import type { Characteristic } from '@/platform/bluetooth/bluetooth_central';
import { type BandMessage, BandMessages } from './band_messages';
import { newKeys, sharedPoint } from './binary_curve';
import { standard } from './bytes';
import { gattService } from './emulated_device';
import {
  clock,
  control,
  data,
  dateOf,
  encrypted,
  fourBytes,
  localTime,
  NotingBand,
  own,
  walkOf,
} from './noting_band';

const fromPhone = { service: standard('fee0'), characteristic: own('0016') };
const toPhone = { service: standard('fee0'), characteristic: own('0017') };
const wearer = { service: standard('fee0'), characteristic: own('0008') };
const heartRate = { service: standard('180d'), characteristic: standard('2a39') };

const authentication = 0x82;

type Bytes = readonly number[];

/** What the band notes of a minute. The last two say how deeply its wearer sleeps. */
export type Minute6 = readonly [
  kind: number,
  intensity: number,
  steps: number,
  heartRate: number,
  number,
  number,
  number,
  number,
];

export interface OxygenReading {
  /** In milliseconds. */
  at: number;
  percent: number;
}

/** Which forms a model takes and sends. */
interface Forms {
  sleepKind: number;
  announcementEnd: Bytes;
  transferEnd: Bytes;
  /**
   * What the phone has to write after an announcement of nothing, where no transfer is needed.
   */
  acknowledgesNothing: Bytes;
  /**
   * What the phone has to write after a transfer before it may ask again.
   */
  acknowledgesAll: Bytes;
}

/**
 * Both are joined with commas, so length and order count, and [1, 12] differs from [11, 2].
 */
const isSame = (some: Bytes, others: Bytes) => String(some) === String(others);

/**
 * A fitness band with a key of its own, which the server knows. It talks only to a phone that has the key, and
 * takes only the forms of its own model.
 */
export class MiBand6 extends NotingBand<'sleep' | 'steps' | 'pulse' | 'oxygen'> {
  name = 'Mi Smart Band 6';
  reading = { sleep: 420, steps: 4200, pulse: 71, oxygen: 97 };
  readonly units = { sleep: 'min', steps: 'steps', pulse: '/min', oxygen: '%' };
  /**
   * Has to be sixteen bytes long, as agreeOnKey pairs them by index with bytes of the shared
   * secret.
   */
  key: Bytes = Array.from({ length: 16 }, (_, index) => 0x60 + index);
  oxygenReadings: readonly OxygenReading[] = [];
  /** What the phone has set in this connection: the clock, who wears the band, how often it measures. */
  readonly settings = new Set<'greeting' | 'clock' | 'wearer' | 'heartRate'>();
  protected readonly forms: Forms = {
    sleepKind: 0xf0,
    announcementEnd: [0, 0],
    transferEnd: [1],
    acknowledgesNothing: [3],
    acknowledgesAll: [3],
  };
  protected readonly services = [
    gattService(standard('180a'), { [standard('2a27')]: ['read'], [standard('2a28')]: ['read'] }),
    gattService(clock.service, {
      [fromPhone.characteristic]: ['writeWithoutResponse'],
      [toPhone.characteristic]: ['notify'],
      [clock.characteristic]: ['read', 'write'],
      [wearer.characteristic]: ['write'],
      [control.characteristic]: ['notify', 'writeWithoutResponse'],
      [data.characteristic]: ['notify'],
    }),
    gattService(heartRate.service, { [heartRate.characteristic]: ['read', 'write'] }),
  ];
  /**
   * Belongs to one connection. Its identity also marks that connection: send compares it to see
   * whether the phone has gone meanwhile.
   */
  protected messages = new BandMessages();
  protected isTrusting = false;
  private challenge: Bytes = [];
  private sessionKey: Bytes = [];
  /** What is sent when the phone is ready. */
  private asked: Bytes | null = null;
  /** What it waits to hear before it is asked for more. */
  private acknowledgement: Bytes | null = null;

  /** A night, a walk that has just ended, and the oxygen measured after each. */
  override measure(reading: Partial<typeof this.reading> = {}) {
    const { sleep, steps, pulse, oxygen } = { ...this.reading, ...reading };
    const night = Array.from({ length: sleep }, (_, minute): Minute6 => {
      // Minutes 51 to 89 of each 90 get 60, the others 20. A night of 420 minutes has 4 * 39 + 9 =
      // 165 of the former.
      const depth = minute % 90 > 50 ? 60 : 20;
      return [this.forms.sleepKind, 0, 0, pulse - 12, 0, 0, 0, depth];
    });
    const walk = walkOf(steps, (stepsNow): Minute6 => [1, 60, stepsNow, pulse, 0, 0, 0, 0]);
    this.note([...night, ...walk]);
    // The night ends where the walk begins, so the walk's length is counted back from the last
    // noted minute.
    const ends = [this.notedUntil - walk.length * 60_000, this.notedUntil];
    this.oxygenReadings = ends.map((end) => ({ at: end - 20_000, percent: oxygen }));
    super.measure(reading);
  }

  override disconnected() {
    this.messages = new BandMessages();
    this.isTrusting = false;
    this.settings.clear();
    // A fetch does not outlive its connection. The next one starts with the proof and the clock
    // again.
    this.asked = null;
    this.acknowledgement = null;
    super.disconnected();
  }

  protected override answerRead({ characteristic }: Characteristic) {
    const text = characteristic === standard('2a27') ? 'V0.82.17.4' : 'V1.0.6.18';
    return characteristic === clock.characteristic ? [] : [...text].map((letter) => letter.charCodeAt(0));
  }

  protected override answerWrite({ characteristic }: Characteristic, bytes: number[]) {
    // Messages are taken before trust is checked, because the proof itself arrives as one.
    if (characteristic === fromPhone.characteristic) {
      const message = this.messages.receive(bytes);
      if (message) this.answerMessage(message);
    }
    if (!this.isTrusting) return;
    if (characteristic === clock.characteristic && this.isPresent(bytes)) this.settings.add('clock');
    if (characteristic === control.characteristic) void this.answerControl(bytes);
    this.takeSettings(characteristic, bytes);
  }

  protected takeSettings(characteristic: string, bytes: Bytes) {
    if (characteristic === wearer.characteristic && bytes.length === 16 && bytes[0] === 0x4f) {
      this.settings.add('wearer');
    }
    if (characteristic === heartRate.characteristic && isSame(bytes, [20, 30]))
      this.settings.add('heartRate');
  }

  /** The time zone counts full hours only. */
  protected endOfClock(hoursFromUtc: number): Bytes {
    // Full hours, cut towards zero, in quarters and in one byte: 5.5 gives 5 * 4 = 20, and -3.5
    // gives -12, which becomes 244.
    return [0, 0, (Math.trunc(hoursFromUtc) * 4) & 0xff];
  }

  private isPresent(bytes: Bytes) {
    const now = new Date();
    // With fewer than seven bytes this is NaN, and the comparison at the end fails.
    const time = dateOf(bytes).getTime() + bytes[6] * 1000;
    const weekday = new Date(time).getDay() || 7;
    const end = [weekday, ...this.endOfClock(-now.getTimezoneOffset() / 60)];
    // The time may be off by less than a minute, but weekday and time zone must match exactly.
    return Math.abs(time - now.getTime()) < 60_000 && isSame(bytes.slice(7), end);
  }

  protected say(type: number, payload: Bytes) {
    return this.sendChunks(this.messages.chunksOf(type, payload));
  }

  private async sendChunks(chunks: number[][]) {
    for (const chunk of chunks) await this.notify(toPhone, chunk);
  }

  protected answerMessage({ type, payload, isEncrypted }: BandMessage) {
    if (type !== authentication || isEncrypted) return;
    // Four fixed bytes, then 48 of the phone's point.
    if (payload.length === 52 && isSame(payload.slice(0, 4), [4, 2, 0, 2])) this.agreeOnKey(payload.slice(4));
    if (payload.length === 33 && payload[0] === 5) this.checkProof(payload.slice(1));
  }

  private agreeOnKey(phonePoint: Bytes) {
    const { secret, point } = newKeys();
    const shared = sharedPoint(secret, phonePoint);
    // Without a shared secret the phone gets no answer, and the earlier challenge and session key
    // stay.
    if (!shared) return;
    this.challenge = Array.from({ length: 16 }, () => Math.floor(Math.random() * 256));
    // Bytes 8 to 23 of the shared secret, mixed with the band's own key, so a phone without that
    // key arrives at another session key.
    this.sessionKey = shared.slice(8, 24).map((byte, index) => byte ^ this.key[index]);
    this.messages.beginSession(this.sessionKey, shared.slice(0, 4));
    void this.say(authentication, [0x10, 4, 1, ...this.challenge, ...point]);
  }

  /** The phone has to know the band's own key and the one that was agreed on. */
  private checkProof(proof: Bytes) {
    const expected = [this.key, this.sessionKey].flatMap((key) => encrypted(this.challenge, key));
    // The challenge is empty until a key has been agreed on, and no proof counts before that.
    this.isTrusting = this.challenge.length > 0 && isSame(proof, expected);
    void this.say(authentication, [0x10, 5, this.isTrusting ? 1 : 0x25]);
  }

  private async answerControl(bytes: Bytes) {
    const [command, kind, ...date] = bytes;
    if (command === 1) {
      // A request is refused while an earlier fetch waits for its acknowledgement. One that was
      // announced but not started is simply replaced.
      const isInOrder = !this.acknowledgement && this.settings.has('clock') && bytes.length === 10;
      const noted = isInOrder ? this.notesSince(kind, dateOf(date)) : null;
      if (!noted)
        return this.notify(control, [0x10, 1, 2, ...new Array(10).fill(0), ...this.forms.announcementEnd]);
      const { count, start, content } = noted;
      this.asked = content;
      // No transfer has to follow, so the wait begins here. Otherwise it begins in send.
      if (count === 0) this.acknowledgement = this.forms.acknowledgesNothing;
      const announcement = [...fourBytes(count), ...localTime(start), ...this.forms.announcementEnd];
      await this.notify(control, [0x10, 1, 1, ...announcement]);
    } else if (command === 2 && this.asked) await this.send(this.asked);
    else if (this.acknowledgement && isSame(bytes, this.acknowledgement)) this.acknowledgement = null;
  }

  /**
   * The count means minutes for kind 1 but bytes for kind 37. Null makes answerControl refuse the
   * request.
   */
  private notesSince(kind: number, since: Date) {
    if (kind === 1) {
      const { minutes, start } = this.minutesSince(since);
      return { count: minutes.length, start, content: minutes.flat() };
    }
    if (kind !== 37) return null;
    const readings = this.oxygenReadings.filter(({ at }) => at >= since.getTime());
    const content = readings.flatMap(({ at, percent }) => [
      ...fourBytes(Math.floor(at / 1000)),
      percent,
      ...new Array(60).fill(0),
    ]);
    const formatVersion = 2;
    // Two readings take 1 + 2 * 65 = 131 bytes. Without any, the version is left out too, so that
    // the count is 0.
    const bytes = content.length > 0 ? [formatVersion, ...content] : [];
    return { count: bytes.length, start: since, content: bytes };
  }

  private async send(content: Bytes) {
    const { messages } = this;
    // Cleared before the first frame, so that a repeated start command does not send the same
    // notes twice.
    this.asked = null;
    await this.sendFrames(content);
    // The connection ended during the transfer. An acknowledgement expected now would block the
    // first request of the next one.
    if (this.messages !== messages) return;
    this.acknowledgement = this.forms.acknowledgesAll;
    await this.notify(control, [0x10, 2, ...this.forms.transferEnd]);
  }
}

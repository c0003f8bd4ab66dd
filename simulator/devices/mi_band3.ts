import type { Characteristic } from '@/platform/bluetooth/bluetooth_central';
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

const pairing = { service: standard('fee1'), characteristic: own('0009') };

/** What the band notes of a minute: its kind, how much the wearer moved, the steps, the heart rate. */
export type Minute = readonly [kind: number, intensity: number, steps: number, heartRate: number];

/** So long the wearer needs to tap it. */
const tapMs = 3000;

/** A fitness band. It talks only to the phone that has paired it, and tells its notes as often as it is asked. */
export class MiBand3 extends NotingBand<'sleep' | 'steps' | 'pulse'> {
  name = 'Mi Band 3';
  reading = { sleep: 420, steps: 4200, pulse: 71 };
  readonly units = { sleep: 'min', steps: 'steps', pulse: '/min' };
  /** Whether its wearer confirms the pairing. */
  isTapped = true;
  /** Of the phone that has paired it. */
  key: readonly number[] | null = null;
  protected readonly services = [
    gattService(pairing.service, { [pairing.characteristic]: ['notify', 'writeWithoutResponse'] }),
    gattService(clock.service, {
      [clock.characteristic]: ['read', 'write'],
      [own('0008')]: ['write'],
      [control.characteristic]: ['notify', 'writeWithoutResponse'],
      [data.characteristic]: ['notify'],
    }),
    gattService(standard('180d'), { [standard('2a39')]: ['read', 'write'] }),
  ];
  private challenge: number[] = [];
  private isTrusting = false;
  /** What is sent when the phone is ready. */
  private asked: readonly (readonly number[])[] = [];

  /** A night, and a walk that has just ended. */
  override measure(reading: Partial<typeof this.reading> = {}) {
    const { sleep, steps, pulse } = { ...this.reading, ...reading };
    const night = Array.from({ length: sleep }, (_, minute): Minute => {
      const turnsOver = minute % 90 > 60;
      return [0x70, turnsOver ? 12 : 0, 0, pulse - 12];
    });
    const walk = walkOf(steps, (stepsNow): Minute => [0x01, 60, stepsNow, pulse]);
    this.note([...night, ...walk]);
    super.measure(reading);
  }

  override disconnected() {
    this.isTrusting = false;
    super.disconnected();
  }

  protected override answerRead(at: Characteristic) {
    const now = new Date();
    if (at.characteristic !== clock.characteristic) return [];
    return [...localTime(now), now.getSeconds(), now.getDay() || 7, 0, 0, 0];
  }

  protected override answerWrite({ characteristic }: Characteristic, bytes: number[]) {
    if (characteristic === pairing.characteristic) this.answerPairing(bytes);
    if (characteristic === control.characteristic && this.isTrusting) void this.answerControl(bytes);
  }

  private answerPairing([step, , ...content]: number[]) {
    const answer = (outcome: number, more: number[] = []) =>
      void this.notify(pairing, [0x10, step, outcome, ...more]);
    if (step === 1 && content.length === 16) {
      setTimeout(() => {
        if (this.isTapped) this.key = content;
        answer(this.isTapped ? 1 : 2);
      }, tapMs);
    }
    if (step === 2) {
      this.challenge = Array.from({ length: 16 }, () => Math.floor(Math.random() * 256));
      if (this.key) answer(1, this.challenge);
      else answer(4);
    }
    if (step === 3) {
      this.isTrusting = String(content) === String(this.key && encrypted(this.challenge, this.key));
      answer(this.isTrusting ? 1 : 4);
    }
  }

  private async answerControl(bytes: number[]) {
    const [command, , ...date] = bytes;
    if (command === 1 && bytes.length === 10) {
      const { minutes, start } = this.minutesSince(dateOf(date));
      this.asked = minutes;
      await this.notify(control, [0x10, 1, 1, ...fourBytes(minutes.length), ...localTime(start), 0, 0]);
    }
    if (command === 2) {
      await this.sendFrames(this.asked.flat());
      await this.notify(control, [0x10, 2, 1]);
    }
  }
}

/*
 * Changes the older band's dialogue where this model differs, while key agreement, proof and
 * fetching stay inherited. Once the phone is trusted, it opens with an unencrypted greeting, and
 * only then do encrypted messages about wearer and heart rate count. The clock is still written to
 * its own characteristic.
 */
import type { BandMessage } from './band_messages';
import { lowAndHigh } from './bytes';
import { MiBand6 } from './mi_band6';

const connection = 21;
const wearer = 23;
const measuring = 16;

/** It wants its settings as encrypted messages, after a greeting. */
export class MiBand7 extends MiBand6 {
  override name = 'Xiaomi Smart Band 7';
  override key = Array.from({ length: 16 }, (_, index) => 0x70 + index);
  /**
   * Here the two acknowledgements differ: [3, 9] after an empty announcement, [3, 1] after a
   * transfer. The wrong one leaves the band waiting.
   */
  protected override readonly forms = {
    sleepKind: 120,
    announcementEnd: [0, 0, 0],
    transferEnd: [1, 0, 0, 0, 0],
    acknowledgesNothing: [3, 9],
    acknowledgesAll: [3, 1],
  };
  /** How long a chunk may be, as it tells the phone. */
  announcedSize = 244;
  private isGreeted = false;

  override disconnected() {
    this.isGreeted = false;
    super.disconnected();
  }

  /** They come as messages. */
  protected override takeSettings() {}

  /** The time zone counts quarters of an hour. */
  protected override endOfClock(hoursFromUtc: number) {
    // 5.75 hours give 23, and -3.5 hours give -14, which becomes 242.
    return [0, 8, (hoursFromUtc * 4) & 0xff];
  }

  protected override answerMessage(message: BandMessage) {
    super.answerMessage(message);
    const { type, payload, isEncrypted } = message;
    if (!this.isTrusting) return;
    if (type === connection && !isEncrypted) this.answerGreeting(payload);
    if (!this.isGreeted || !isEncrypted) return;
    if (type === wearer && payload.length === 33 && payload[1] === 0x4f) this.settings.add('wearer');
    const everyHalfHour = [5, 8, 2, 0, 1, 1, 16, 30];
    if (type === measuring && String(payload) === String(everyHalfHour)) this.settings.add('heartRate');
  }

  private answerGreeting([step]: readonly number[]) {
    if (step === 4) this.settings.add('greeting');
    if (step !== 1) return;
    this.isGreeted = true;
    // Three more than the announced size, so 244 gives 247, but not below 23.
    this.messages.linkSize = Math.max(23, this.announcedSize + 3);
    // The second message waits for the first, or their chunks could mix.
    void this.say(connection, [2, ...lowAndHigh(this.announcedSize)]).then(() => this.say(connection, [3]));
  }
}

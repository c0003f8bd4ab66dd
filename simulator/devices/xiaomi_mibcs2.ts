/*
 * Simulates a scale that stores each weighing as finished bytes and hands them over on command. A
 * phone asks for the number of records with 0x01, fetches them with 0x02 and clears them with
 * 0x04. Fetching removes nothing, so it can be repeated until the clearing.
 */
import type { Characteristic } from '@/platform/bluetooth/bluetooth_central';
import { lowAndHigh, standard } from './bytes';
import { EmulatedDevice, gattService } from './emulated_device';

const history: Characteristic = {
  service: standard('181b'),
  characteristic: '00002a2f-0000-3512-2118-0009af100700',
};

const kilogramsPerPound = 0.45359237;

/** A scale that keeps what was weighed until the phone has it cleared. */
export class XiaomiMIBCS2 extends EmulatedDevice<'weight' | 'impedance'> {
  name = 'MIBCS';
  reading = { weight: 71.4, impedance: 500 };
  readonly units = { weight: 'kg', impedance: 'Ω' };
  /** How it is set up to show weights, and so to keep them. */
  isInPounds = false;
  records: number[][] = [];
  protected readonly services = [
    gattService(history.service, { [history.characteristic]: ['write', 'notify'] }),
  ];

  override measure(reading: Partial<typeof this.reading> = {}) {
    super.measure(reading);
    // Comes after super.measure because record() reads this.reading. The unit is fixed here as
    // well: a later change of isInPounds leaves stored records as they are.
    this.records.push(this.record());
  }

  protected override async answerWrite(_at: Characteristic, bytes: number[]) {
    const [command] = bytes;
    const isForAll = String(bytes.slice(1)) === '255,255,255,255';
    if (command === 0x01 && isForAll) {
      // With nothing stored there is nothing to fetch or clear, so the count alone completes the
      // exchange.
      this.hasToldAll = this.records.length === 0;
      await this.notify(history, [0x01, ...lowAndHigh(this.records.length), 0xff, 0xff, 0xff, 0xff]);
    }
    if (command === 0x02) {
      // Oldest first, one notification each; 0x03 then marks the end, even when there are no
      // records.
      for (const record of this.records) await this.notify(history, record);
      await this.notify(history, [0x03]);
    }
    if (command === 0x04 && isForAll) {
      this.records = [];
      this.hasToldAll = true;
    }
  }

  private record() {
    const { weight, impedance } = this.reading;
    const isMeasured = impedance > 0;
    const control = [this.isInPounds ? 0x03 : 0x02, isMeasured ? 0x26 : 0x24];
    const now = new Date();
    const day = [...lowAndHigh(now.getFullYear()), now.getMonth() + 1, now.getDate()];
    const clock = [now.getHours(), now.getMinutes(), now.getSeconds()];
    // Steps of 0.01 pounds or 0.005 kilograms: 71.4 kg is stored as 15741 or 14280.
    const shown = this.isInPounds ? (weight / kilogramsPerPound) * 100 : weight * 200;
    return [...control, ...day, ...clock, ...lowAndHigh(impedance || 0), ...lowAndHigh(Math.round(shown))];
  }
}

/*
 * Emulates Fora devices that keep their last measurement and tell it only on command: glucometers
 * and scales. The base class checks a command's frame and passes its code to answerCommand, which
 * builds the answer from the current reading; other codes get no answer here.
 */
import { highAndLow, lowAndHigh } from './bytes';
import { control, controlService, ForaDevice, frame } from './fora_device';

const year2000 = Date.UTC(2000, 0);

/** A glucometer keeps its newest record and tells it as often as it is asked. */
abstract class ForaGlucometer extends ForaDevice<'glucose'> {
  reading = { glucose: 104 };
  readonly units = { glucose: 'mg/dL' };
  /** What the record holds: 0 for a glucose value. */
  kind = 0;
  protected readonly services = [controlService];
  private measuredAt = 0;

  /**
   * The time is taken before the base class tells its listeners, so they find reading and time
   * together.
   */
  override measure(reading: Partial<typeof this.reading> = {}) {
    this.measuredAt = Math.floor((Date.now() - year2000) / 1000);
    super.measure(reading);
  }

  protected override answerCommand(command: number) {
    // Seconds since the start of 2000 in UTC, as four bytes with the lowest first.
    const time = [...lowAndHigh(this.measuredAt), ...lowAndHigh(this.measuredAt >>> 16)];
    if (command === 0x25) void this.notify(control, frame(0x25, ...time));
    const value = [...lowAndHigh(this.reading.glucose), 0, this.kind << 2];
    if (command === 0x26) void this.notify(control, frame(0x26, ...value));
  }
}

export class ForaDM30 extends ForaGlucometer {
  name = 'FORA DM30';
}

export class ForaGD82 extends ForaGlucometer {
  name = 'FORA GD82';
}

abstract class ForaScale extends ForaDevice<'weight'> {
  reading = { weight: 72.5 };
  readonly units = { weight: 'kg' };
  protected readonly services = [controlService];
  protected abstract readonly recordLength: number;

  protected override answerCommand(command: number) {
    if (command !== 0x71) return;
    // Nobody stands on it: it announces that it goes off.
    if (Number.isNaN(this.reading.weight)) return void this.notify(control, frame(0x50, 0, 0, 0, 0));
    // The length counts the whole frame, and frame itself adds four bytes: start, code, end and
    // sum.
    const data = new Array(this.recordLength - 4).fill(0);
    // Replaces two zeros, so the length stays. Here the high byte comes first: 72.5 kg is 725,
    // sent as 02 d5.
    data.splice(14, 2, ...highAndLow(Math.round(this.reading.weight * 10)));
    void this.notifyInParts(control, frame(0x71, ...data));
  }
}

export class ForaW310v4 extends ForaScale {
  name = 'FORA W310';
  protected readonly recordLength = 34;
}

export class ForaW550 extends ForaScale {
  name = 'FORA W550';
  protected readonly recordLength = 28;
}

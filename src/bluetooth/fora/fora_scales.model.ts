import * as Utils from '@/utils/utils';
import type { Reading } from '../generic_device.model';
import { ForaCommand, ForaDeviceModel, foraControl } from './fora_device.model';

/** A scale whose record is longer than one notification. */
abstract class ForaScaleModel extends ForaDeviceModel {
  protected override readonly requests = [{ at: foraControl, bytes: ForaCommand.readScale }];
  protected abstract readonly recordLength: number;
  protected abstract readonly decimals: number;
  /** What has come of the record; null before its beginning. */
  private frameBuffer: number[] | null = null;

  protected decode(frame: Uint8Array): Reading[] | null {
    const isOf = (code: number) => frame[0] === 0x51 && frame[1] === code;
    if (isOf(0x71)) this.frameBuffer = [];
    if (!this.frameBuffer) {
      // The scale switches itself off. What is weighed next is another run's.
      if (isOf(0x50)) this.disconnect().catch(Utils.logFailure);
      return null;
    }
    this.frameBuffer.push(...frame);
    if (this.frameBuffer.length < this.recordLength) return null;
    const weight = (this.frameBuffer[16] * 256 + this.frameBuffer[17]) / 10;
    this.log(`weight:${weight}kg`);
    return [{ BWV: weight.toFixed(this.decimals) }];
  }
}

export class ForaW310v4Model extends ForaScaleModel {
  protected readonly recordLength = 34;
  protected readonly decimals = 1;
}

export class ForaW550Model extends ForaScaleModel {
  protected readonly recordLength = 28;
  protected readonly decimals = 2;
}

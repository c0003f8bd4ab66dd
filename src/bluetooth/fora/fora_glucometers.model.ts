import { MeasurementDataModel } from '@/models/measurement_data.model';
import * as Utils from '@/utils/utils';
import type { Reading } from '../generic_device.model';
import { ForaCommand, ForaDeviceModel, foraControl } from './fora_device.model';

const timeAnswer = 0x25;
const valueAnswer = 0x26;

/**
 * A glucometer answers with its newest record at every connection, until the person measures again. So the
 * phone remembers which record was delivered last.
 */
abstract class ForaGlucometerModel extends ForaDeviceModel {
  protected override readonly requests = [{ at: foraControl, bytes: ForaCommand.readRecordTime }];
  protected abstract readonly lastDateKey: string;
  protected abstract readonly lastValueKey: string;
  /** As the device counts time: it only tells one record from another. */
  private recordTime = 0;

  override async startMeasuring() {
    // The background service may have read the same device.
    await this.memory.reload();
    await super.startMeasuring();
  }

  protected decode(frame: Uint8Array): Reading[] | null {
    const view = new DataView(frame.buffer, frame.byteOffset, frame.byteLength);
    if (frame[1] === timeAnswer && frame.length >= 6) {
      this.recordTime = view.getUint32(2, true);
      this.writeCharacteristic(foraControl, ForaCommand.readRecordValue).catch(Utils.logFailure);
    }
    if (frame[1] !== valueAnswer || frame.length < 4) return null;
    this.tell(view.getUint16(2, true));
    return [];
  }

  private tell(value: number) {
    if (this.isKnown(value)) {
      this.log('Duplicated measurement');
      this.measurementStream.add([MeasurementDataModel.noData()]);
    } else {
      this.deliver({ BGV: String(value) });
    }
    this.remember(value).catch(Utils.logFailure);
  }

  private isKnown(value: number) {
    return (
      this.memory.get(this.lastDateKey) === this.recordTime && this.memory.get(this.lastValueKey) === value
    );
  }

  private async remember(value: number) {
    await this.untilKept();
    await this.memory.set({ [this.lastDateKey]: this.recordTime, [this.lastValueKey]: value });
  }
}

export class ForaDM30Model extends ForaGlucometerModel {
  protected readonly lastDateKey = 'foraDM30LastDateKey';
  protected readonly lastValueKey = 'foraDM30LastValueKey';
}

/** It keeps records of other kinds too, and has nothing to tell when one of those is the newest. */
export class ForaGD82Model extends ForaGlucometerModel {
  protected readonly lastDateKey = 'foraGD82LastDateKey';
  protected readonly lastValueKey = 'foraGD82LastValueKey';

  protected override decode(frame: Uint8Array): Reading[] | null {
    if (frame.length < 6) return null;
    const kind = (frame[5] >> 2) & 0x0f;
    return frame[1] === valueAnswer && kind !== 0 ? [] : super.decode(frame);
  }
}

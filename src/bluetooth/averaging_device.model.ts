import * as Utils from '@/utils/utils';
import type { Reading } from './generic_device.model';
import { NotifyingDeviceModel } from './notifying_device.model';

/** A device that tells its values all the time: those of a limited time are averaged. */
export abstract class AveragingDeviceModel extends NotifyingDeviceModel {
  /** In milliseconds. */
  protected abstract readonly averagingWindow: number;
  private averagingTimer: ReturnType<typeof setTimeout> | undefined;

  override get goesOnTelling() {
    return true;
  }

  /** What was measured while the window was open; empty when that is nothing. */
  protected abstract average(): Reading[];

  override async startMeasuring() {
    this.subscriptions.push(() => this.closeWindow());
    await super.startMeasuring();
  }

  /** Lets the time run, unless it runs already. */
  protected openWindow() {
    this.averagingTimer ??= setTimeout(() => {
      this.averagingTimer = undefined;
      const readings = this.average();
      if (readings.length > 0) this.conclude(readings).catch(Utils.logFailure);
    }, this.averagingWindow);
  }

  protected closeWindow() {
    clearTimeout(this.averagingTimer);
    this.averagingTimer = undefined;
  }
}

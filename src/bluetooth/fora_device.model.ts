import type { Characteristic } from '@/platform/bluetooth/bluetooth_central';
import * as Utils from '@/utils/utils';
import { DeviceStatus, GenericDeviceModel, type Reading } from './generic_device.model';
import { UuidHandler } from './uuid_handler';

const startOfFrame = 0x51;
const endOfFrame = 0xa3;

function frameOf(code: number, data: number[] = [0, 0, 0, 0]) {
  const frame = [startOfFrame, code, ...data, endOfFrame];
  const checksum = frame.reduce((sum, byte) => sum + byte, 0);
  return new Uint8Array([...frame, checksum % 256]);
}

/** What the application can ask of a Fora device. */
export const ForaCommand = {
  readRecordTime: frameOf(0x25),
  readRecordValue: frameOf(0x26),
  readOximeter: frameOf(0x47, [2, 0, 0, 0]),
  // The scales want a byte less.
  readScale: frameOf(0x71, [2, 0, 0]),
  turnOff: frameOf(0x50),
};

/** Carries the application's commands and the answers of most devices. */
export const foraControl: Characteristic = {
  service: UuidHandler.foraControlService,
  characteristic: UuidHandler.foraControlCharacteristic,
};

/** A device of the Fora family: it notifies its reading and is then switched off. */
export abstract class ForaDeviceModel extends GenericDeviceModel {
  /** Where the device notifies. */
  protected readonly source: Characteristic = foraControl;
  protected readonly startCommand: Uint8Array | null = null;

  /** What a frame says was measured; null while there is nothing to tell. */
  protected abstract decode(frame: Uint8Array): Reading[] | null;

  override async startMeasuring() {
    await super.startMeasuring();
    if (this.status !== DeviceStatus.connected) return;
    await this.enableNotifications(this.source, (frame) => this.measurementListener(frame));
    if (this.startCommand) await this.writeCharacteristic(foraControl, this.startCommand);
  }

  protected async measurementListener(frame: Uint8Array) {
    this.logFrame(frame);
    if (this.doneReading) return;
    const readings = this.decode(frame);
    if (!readings) return;
    const now = new Date();
    for (const reading of readings) this.deliver(reading, now);
    await this.finish();
  }

  protected async finish() {
    this.turnOff();
    this.doneReading = true;
    await this.disconnect();
  }

  protected turnOff() {
    this.writeCharacteristic(foraControl, ForaCommand.turnOff).catch(Utils.logFailure);
  }
}

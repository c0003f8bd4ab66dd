import { min, startOfMinute, subDays } from 'date-fns';
import { MeasurementDataModel } from '@/models/measurement_data.model';
import type { MeasurementDeviceModel } from '@/models/measurement_device.model';
import type { PeripheralHandle } from '@/platform/bluetooth/bluetooth_central';
import { waitWhileHeard } from '@/utils/waiting';
import type { DeviceNotes } from '../device_memory';
import { type DatedReading, DeviceStatus, GenericDeviceModel } from '../generic_device.model';
import { UuidHandler } from '../uuid_handler';
import { convertDateToByteList } from './mi_band_settings';
import { heartRatesIn, minutesOf, type Nights, type NotedMinute, stepsIn } from './noted_minutes';
import { RecordedData } from './recorded_data';

export const inBandService = (characteristic: string) => ({
  service: UuidHandler.miBandService,
  characteristic,
});
const activityMetadata = inBandService(UuidHandler.miBand2ActivityMetadata);
const activityData = inBandService(UuidHandler.miBand2ActivityData);
export const currentTime = inBandService(UuidHandler.miBand2CurrentTime);
export const userSettings = inBandService(UuidHandler.miBand2UserSettings);
const heartRateControl = {
  service: UuidHandler.heartRateService,
  characteristic: UuidHandler.heartRateControlPointCharacteristic,
};

/** What a band can be asked for, with the number of its command. */
export enum MiBandCommandActivityDataType {
  activity = 1,
  spo2 = 37,
}
const { activity } = MiBandCommandActivityDataType;

/** How a model announces and ends what it sends, and what it wants to hear then. */
interface TransferForms {
  isStart(frame: Uint8Array): boolean;
  isEnd(frame: Uint8Array): boolean;
  readonly whenEmpty?: readonly number[];
  readonly whenOver?: readonly number[];
}

/** What one request has brought. */
export interface Notes {
  readonly readings: readonly DatedReading[];
  /** By the key of the band's memory, once the readings are on the disk. */
  readonly remembered: DeviceNotes;
}
const nothingNoted: Notes = { readings: [], remembered: {} };

/** A band that says nothing for so long says nothing more. */
const silenceMs = 10_000;

/** A fitness band that notes every minute what its wearer does, and tells what is new since the last time. */
export abstract class MiBandModel extends GenericDeviceModel {
  /** Under which the phone remembers when the band was last asked for what it has noted. */
  protected abstract readonly spLastReadingDateKey: string;
  /** For each minute. */
  protected abstract readonly bytesPerMinute: number;
  protected abstract readonly transferForms: TransferForms;
  /** What the band is sending. */
  private transfer: RecordedData | null = null;

  constructor(rssi: number, device: PeripheralHandle, userDevice: MeasurementDeviceModel) {
    super(rssi, device, userDevice, { passiveModeCoolDown: 120 });
  }

  /** How far back the first reading goes. */
  protected abstract firstReadingDate(): Date;
  protected abstract heartRateText(rate: number): string;
  protected abstract nightsIn(minutes: readonly NotedMinute[]): Nights;

  protected getLastReadingDate() {
    const date = this.memory.get(this.spLastReadingDateKey);
    // A clock that was set back leaves a date ahead: until then the band would have nothing to tell.
    return date === undefined ? this.firstReadingDate() : min([date, new Date()]);
  }

  protected async setHeartRateMeasurementInterval() {
    this.log('Set HeartRate measurement interval to 30 min');
    await this.writeCharacteristic(heartRateControl, new Uint8Array([0x14, 30]));
  }

  /** Ends when the band has sent what it noted since the date. Null when that was not all, or refused. */
  protected async fetchRecordedData(
    type: MiBandCommandActivityDataType,
    since: Date,
  ): Promise<RecordedData | null> {
    const transfer = new RecordedData(type === activity ? this.bytesPerMinute : 1);
    this.transfer = transfer;
    this.log(`Starting reading ${MiBandCommandActivityDataType[type]} since ${since}`);
    await this.enableNotifications(activityMetadata, (frame) => this.activityMetadataListener(frame));
    await this.enableNotifications(activityData, (frame) => this.activityDataListener(frame));
    await this.writeCharacteristic(
      activityMetadata,
      new Uint8Array([1, type, ...convertDateToByteList(since)]),
    );
    const isUnderWay = () => !transfer.isOver && this.status === DeviceStatus.connected;
    await waitWhileHeard(isUnderWay, silenceMs, () => transfer.heardAt);
    this.transfer = null;
    await this.disableNotifications(activityMetadata);
    await this.disableNotifications(activityData);
    if (transfer.isWhole) return transfer;
    this.log(`Only ${transfer.receivedSamples} of ${transfer.totalSamples} samples have come`);
    return null;
  }

  private async activityMetadataListener(frame: Uint8Array) {
    this.log(`Activity Metadata frame [${frame.join(', ')}]`);
    const { transfer, transferForms } = this;
    if (!transfer || frame.length === 0) return;
    transfer.heardAt = Date.now();
    if (transferForms.isStart(frame)) {
      transfer.announce(frame);
      const isEmpty = transfer.totalSamples === 0 && transferForms.whenEmpty;
      await this.answer(isEmpty ? transferForms.whenEmpty : [2]);
      transfer.isOver = Boolean(isEmpty);
    } else if (transferForms.isEnd(frame)) {
      this.log('Activity transfer finished');
      await this.answer(transferForms.whenOver);
      transfer.isOver = true;
    } else if (frame.length >= 15) {
      this.log('Activity request was rejected');
      transfer.isOver = true;
    } else this.log('Unknown frame');
  }

  private async answer(bytes: readonly number[] | undefined) {
    if (bytes) await this.writeCharacteristic(activityMetadata, new Uint8Array(bytes));
  }

  private activityDataListener(frame: Uint8Array) {
    const { transfer } = this;
    if (!transfer || frame.length === 0) return;
    transfer.heardAt = Date.now();
    transfer.add(frame);
    const { receivedSamples, totalSamples } = transfer;
    // The oxygen comes first, and is soon told.
    if (!totalSamples || transfer.bytesPerSample === 1) return;
    const progress = Math.floor((receivedSamples / totalSamples) * 80) + 10;
    // Of the thousands of frames of a long history only some are worth a word.
    if (progress === transfer.progress) return;
    transfer.progress = progress;
    this.log(`Received activity frame number: ${frame[0]}, samples (${receivedSamples}/${totalSamples})`);
    this.updateProgress(progress);
  }

  /**
   * What was done since the last time. A night is told when it is over, so its minutes are asked for again until
   * then: those of a day at most, as some people never get up.
   */
  protected async readActivity(): Promise<Notes | null> {
    const since = this.getLastReadingDate();
    const nightKey = `${this.spLastReadingDateKey}OfNight`;
    const nightSince = min([since, this.memory.get(nightKey) ?? since]);
    const askedAt = new Date();
    const found = await this.fetchRecordedData(activity, nightSince);
    const isEmpty = found?.totalSamples === 0 && this.transferForms.whenEmpty;
    if (!found || isEmpty) {
      // The first reading goes back from now, wherever the next one would begin.
      await this.memory.set({ [this.spLastReadingDateKey]: since.getTime() });
      return found && nothingNoted;
    }
    // What has been noted since the request comes the next time, and the present minute is not over.
    const minutes = minutesOf(found.bytes, found.start, this.bytesPerMinute).filter(
      ({ time }) => time < startOfMinute(askedAt),
    );
    const newMinutes = minutes.filter(({ time }) => time >= startOfMinute(since));
    const nights = this.nightsIn(minutes.filter(({ time }) => time >= startOfMinute(nightSince)));
    const openSince = nights.openSince ?? askedAt;
    return {
      readings: [
        ...heartRatesIn(newMinutes, (rate) => this.heartRateText(rate)),
        ...stepsIn(newMinutes),
        ...nights.readings,
      ],
      remembered: {
        [this.spLastReadingDateKey]: askedAt.getTime(),
        [nightKey]: Math.max(openSince.getTime(), subDays(askedAt, 1).getTime()),
      },
    };
  }

  /** Tells all that a run has brought. What is not on the disk then is told again by the next run. */
  protected async tell(activityNotes: Notes | null, ...otherNotes: Notes[]) {
    const notes = activityNotes ? [...otherNotes, activityNotes] : otherNotes;
    const readings = notes.flatMap((each) => each.readings);
    await this.deliverOnce(
      readings.sort((one, other) => one.date.getTime() - other.date.getTime()),
      Object.assign({}, ...notes.map(({ remembered }) => remembered)),
    );
    if (!activityNotes) return;
    this.updateProgress(100);
    if (readings.length === 0 && activityNotes !== nothingNoted) {
      this.measurementStream.add([MeasurementDataModel.noData()]);
    }
    this.doneReading = true;
  }
}

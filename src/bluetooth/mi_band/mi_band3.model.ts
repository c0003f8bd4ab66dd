import { MeasurementDataModel } from '@/models/measurement_data.model';
import type { MeasurementDeviceModel } from '@/models/measurement_device.model';
import type { PeripheralHandle } from '@/platform/bluetooth/bluetooth_central';
import { platform } from '@/platform/platform';
import { waitWhile } from '@/utils/waiting';
import { DeviceMessageType } from '../device_message.model';
import { DeviceStatus, GenericDeviceModel } from '../generic_device.model';
import { ByteReader, ByteUtils } from '../utils/byte_utils';
import { CryptoUtils } from '../utils/crypto_utils';
import { UuidHandler } from '../uuid_handler';
import { convertByteListToDate, convertDateToByteList, getUserInfo } from './mi_band_settings';
import { readingsOfActivity } from './mi_band3_activity';

const auth = { service: UuidHandler.miBand2Service, characteristic: UuidHandler.miBand2Auth };
const inBandService = (characteristic: string) => ({ service: UuidHandler.miBandService, characteristic });
const currentTime = inBandService(UuidHandler.miBand2CurrentTime);
const userSettings = inBandService(UuidHandler.miBand2UserSettings);
const activityMetadata = inBandService(UuidHandler.miBand2ActivityMetadata);
const activityData = inBandService(UuidHandler.miBand2ActivityData);
const heartRateControl = {
  service: UuidHandler.heartRateService,
  characteristic: UuidHandler.heartRateControlPointCharacteristic,
};

const needsAuthKey = 'needsMiBand3Auth';
const lastReadingDateKey = 'miBand3LastReadingDate';

const settlingMs = 5000;
/** The wearer has to tap the band meanwhile. */
const authTimeoutMs = 60_000;

/** With which the application pairs every band; null when the build has none. */
function getPairingKey() {
  const digits: string = import.meta.env.VITE_BAND_PAIRING_KEY ?? '';
  return /^[0-9a-f]{32}$/i.test(digits) ? ByteUtils.hexStringToByteArray(digits) : null;
}

/** A fitness band that notes every minute what its wearer does, and tells what is new since the last time. */
export class MiBand3Model extends GenericDeviceModel {
  private readonly pairingKey = getPairingKey();
  /** The band has accepted the phone. */
  private authenticated = false;
  /** Well or badly. */
  private authFinished = false;
  /** When the band was asked for what it has noted. */
  private askedAt = 0;
  /** Of the first sample. */
  private sampleTime = new Date(0);
  /** Null until the band has announced how many samples will come. */
  private sampleBuffer: Uint8Array | null = null;
  private totalSamples = 0;
  private receivedSamples = 0;

  constructor(rssi: number, device: PeripheralHandle, userDevice: MeasurementDeviceModel) {
    super(rssi, device, userDevice, { passiveModeCoolDown: 120 });
  }

  private get remainingSamples() {
    return this.totalSamples - this.receivedSamples;
  }

  override async startMeasuring() {
    if (!this.pairingKey) {
      this.log('The application has no key to pair bands with');
      this.measurementStream.add(MeasurementDataModel.noKey());
      this.doneReading = true;
      return;
    }
    await super.startMeasuring();
    if (this.status !== DeviceStatus.connected) return;
    this.updateProgress(1);
    await this.authenticate(this.pairingKey);
    this.updateProgress(4);
    if (!this.authenticated) {
      // A band that was reset, or that another phone has paired since, has to be paired anew.
      if (this.authFinished) await platform.preferences.set(needsAuthKey, true);
      return this.disconnect();
    }
    this.messageStream.add({ type: DeviceMessageType.miBandAuth, value: 0 });
    await platform.preferences.set(needsAuthKey, false);
    await this.setUp();
    await this.askForActivity();
  }

  /** Ends when the band has answered, or will not. */
  private async authenticate(pairingKey: Uint8Array) {
    await this.enableNotifications(auth, (frame) => this.authListener(frame));
    // The background service may have paired the same band.
    await platform.preferences.reload();
    const needsAuth = platform.preferences.get<boolean>(needsAuthKey) ?? true;
    this.updateProgress(2);
    await waitWhile(() => this.status === DeviceStatus.connected, settlingMs);
    if (needsAuth) {
      this.messageStream.add({ type: DeviceMessageType.miBandAuth, value: 1 });
      await this.writeCharacteristic(auth, new Uint8Array([1, 0, ...pairingKey]), { logData: false });
    } else {
      await this.requestChallenge();
      this.updateProgress(3);
    }
    await waitWhile(() => !this.authFinished && this.status === DeviceStatus.connected, authTimeoutMs);
  }

  private async authListener(frame: Uint8Array) {
    this.log(`Auth frame [${frame.join(', ')}]`);
    if (frame.length < 3 || frame[0] !== 0x10) return;
    const [, step, outcome] = frame;
    const isAccepted = outcome === 1;
    try {
      if (isAccepted && step === 1) return await this.requestChallenge();
      if (isAccepted && step === 2) {
        return await this.writeCharacteristic(auth, new Uint8Array([3, 0, ...this.handleAESAuth(frame)]));
      }
      this.authenticated = isAccepted && step === 3;
      if (this.authenticated) this.log('Auth success');
    } catch (error) {
      this.log(`authentication error: ${error}`);
    }
    this.authFinished = true;
  }

  private requestChallenge() {
    return this.writeCharacteristic(auth, new Uint8Array([2, 0]));
  }

  /** The answer to the band's challenge. */
  private handleAESAuth(frame: Uint8Array) {
    return CryptoUtils.encryptAES(frame.slice(3, 19), this.pairingKey!);
  }

  private async setUp() {
    const bandTime = convertByteListToDate(await this.readCharacteristic(currentTime), 0);
    this.log(`date: ${bandTime}`);
    this.updateProgress(5);
    await this.writeCharacteristic(currentTime, convertDateToByteList(new Date(), { withSeconds: true }));
    this.updateProgress(6);
    await this.writeCharacteristic(userSettings, getUserInfo());
    this.updateProgress(7);
    await this.enableNotifications(activityMetadata, (frame) => this.activityMetadataListener(frame));
    await this.enableNotifications(activityData, (frame) => this.activityDataListener(frame));
    this.updateProgress(8);
    const measureEveryHalfHour = new Uint8Array([0x14, 30]);
    await this.writeCharacteristic(heartRateControl, measureEveryHalfHour);
    this.updateProgress(9);
  }

  private async askForActivity() {
    const lastReadingDate = this.getLastReadingDate();
    this.log(`Starting reading activity since ${lastReadingDate}`);
    this.askedAt = Date.now();
    const request = new Uint8Array([1, 1, ...convertDateToByteList(lastReadingDate)]);
    await this.writeCharacteristic(activityMetadata, request);
    this.updateProgress(10);
  }

  private async activityMetadataListener(frame: Uint8Array) {
    try {
      if (frame.length === 15) return await this.beginTransfer(frame);
      if (frame.length !== 3) return this.log('Unknown frame');
      this.log('Activity transfer finished');
      await this.parseActivityData();
    } catch (error) {
      this.log(`Error reading activity during setup phase: ${error}`);
      await this.disconnect();
    }
  }

  private async beginTransfer(frame: Uint8Array) {
    const answer = new ByteReader(frame, true);
    if (answer.getInt16() !== 0x0110) {
      this.log('Activity request was rejected');
      return this.disconnect();
    }
    answer.getInt8();
    this.totalSamples = answer.getInt32();
    this.sampleTime = convertByteListToDate(frame, answer.position);
    this.sampleBuffer = new Uint8Array(this.totalSamples * 4);
    await this.writeCharacteristic(activityMetadata, new Uint8Array([2]));
  }

  /** The first byte counts the frames. */
  private activityDataListener(frame: Uint8Array) {
    this.log(`Received activity frame number: ${frame[0]}`);
    try {
      this.sampleBuffer?.set(frame.subarray(1), this.receivedSamples * 4);
      this.receivedSamples += Math.floor((frame.length - 1) / 4);
      this.log(`samples (${this.receivedSamples}/${this.totalSamples})`);
      this.updateProgress(Math.floor((this.receivedSamples / this.totalSamples) * 80) + 10);
    } catch (error) {
      this.log(`Error reading activity during reading phase: ${error}`);
    }
  }

  /** All or nothing: what is delivered is not asked for again, and what is asked for again was not delivered. */
  private async parseActivityData() {
    if (!this.sampleBuffer) throw new Error('No samples were announced');
    if (this.remainingSamples > 0) throw new Error(`${this.remainingSamples} samples are missing`);
    const readings = readingsOfActivity(this.sampleBuffer, this.sampleTime);
    for (const { reading, date } of readings) this.deliver(reading, date);
    if (readings.length === 0) this.measurementStream.add(MeasurementDataModel.noData());
    this.updateProgress(100);
    await this.untilKept();
    await this.updateLastReadingDate();
    this.doneReading = true;
    await this.disconnect();
  }

  private getLastReadingDate() {
    return new Date(platform.preferences.get<number>(lastReadingDateKey) ?? 0);
  }

  /** What the band has noted since it was asked comes the next time. */
  private updateLastReadingDate() {
    return platform.preferences.set(lastReadingDateKey, this.askedAt);
  }
}

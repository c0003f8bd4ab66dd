/*
 * Reads a Mi Band 3 from connecting to letting go. A reading proves the phone to the band, sets
 * its clock and wearer, fetches the noted minutes, passes them on and disconnects, one step after
 * the other. The handshake itself runs in the listener for auth frames, which shares two flags
 * with the method that waits for it: one says that the outcome is known, the other that it was
 * good. A stored preference remembers between readings whether the band still has to be paired.
 */
import { MeasurementDataModel } from '@/models/measurement_data.model';
import { platform } from '@/platform/platform';
import { waitWhile } from '@/utils/waiting';
import { DeviceMessageType } from '../device_message.model';
import { DeviceStatus } from '../generic_device.model';
import { ByteUtils } from '../utils/byte_utils';
import { CryptoUtils } from '../utils/crypto_utils';
import { UuidHandler } from '../uuid_handler';
import { currentTime, MiBandModel, userSettings } from './mi_band.model';
import { convertByteListToDate, convertDateToByteList, getUserInfo } from './mi_band_settings';
import { nightsOfMiBand3 } from './mi_band3_sleep';
import type { NotedMinute } from './noted_minutes';

const auth = { service: UuidHandler.miBand2Service, characteristic: UuidHandler.miBand2Auth };

const needsAuthKey = 'needsMiBand3Auth';

const settlingMs = 5000;
/** The wearer has to tap the band meanwhile. */
const authTimeoutMs = 60_000;

/** With which the application pairs every band; null when the build has none. */
function getPairingKey() {
  const digits: string = import.meta.env.VITE_BAND_PAIRING_KEY ?? '';
  // Takes exactly 32 hex digits, which make 16 bytes. With 31 digits, or with the variable unset,
  // the result is null and no band is contacted.
  return /^[0-9a-f]{32}$/i.test(digits) ? ByteUtils.hexStringToByteArray(digits) : null;
}

/** It is paired once, which its wearer confirms, and knows the phone from then on. */
export class MiBand3Model extends MiBandModel {
  protected readonly spLastReadingDateKey = 'miBand3LastReadingDate';
  protected readonly bytesPerMinute = 4;
  protected readonly transferForms = {
    isStart: (frame: Uint8Array) => frame.length === 15 && frame[0] === 0x10 && frame[1] === 1,
    isEnd: (frame: Uint8Array) => frame.length === 3,
  };
  private readonly pairingKey = getPairingKey();
  /** The band has accepted the phone. */
  private authenticated = false;
  /** Well or badly. */
  private authFinished = false;

  override async startMeasuring() {
    if (!this.pairingKey) {
      this.log('The application has no key to pair bands with');
      this.measurementStream.add([MeasurementDataModel.noKey()]);
      this.doneReading = true;
      return;
    }
    await super.startMeasuring();
    if (this.status !== DeviceStatus.connected) return;
    this.updateProgress(1);
    await this.authenticate(this.pairingKey);
    this.updateProgress(4);
    // A refusal stores that pairing is needed, so the next reading pairs again. Silence or a lost
    // link leaves authFinished false and the preference as it was.
    if (!this.authenticated) {
      // A band that was reset, or that another phone has paired since, has to be paired anew.
      if (this.authFinished) await platform.preferences.set(needsAuthKey, true);
      return this.disconnect();
    }
    this.messageStream.add({ type: DeviceMessageType.miBandAuth, value: 0 });
    // Stored before the set-up starts, so that a link lost later does not cost the wearer another
    // tap.
    await platform.preferences.set(needsAuthKey, false);
    await this.setUp();
    await this.tell(await this.readActivity());
    await this.disconnect();
  }

  /** Ends when the band has answered, or will not. */
  private async authenticate(pairingKey: Uint8Array) {
    // Listening comes before the first write, or the answer could be missed.
    await this.enableNotifications(auth, (frame) => this.authListener(frame));
    // The background service may have paired the same band.
    await platform.preferences.reload();
    // With nothing stored yet, the band counts as unpaired.
    const needsAuth = platform.preferences.get<boolean>(needsAuthKey) ?? true;
    this.updateProgress(2);
    // A pause of five seconds that ends early when the link is lost.
    await waitWhile(() => this.status === DeviceStatus.connected, settlingMs);
    if (needsAuth) {
      this.messageStream.add({ type: DeviceMessageType.miBandAuth, value: 1 });
      // Two bytes of command and 16 of key make 18. The key stays out of the log.
      await this.writeCharacteristic(auth, new Uint8Array([1, 0, ...pairingKey]), { logData: false });
    } else {
      await this.requestChallenge();
      this.updateProgress(3);
    }
    await waitWhile(() => !this.authFinished && this.status === DeviceStatus.connected, authTimeoutMs);
  }

  /**
   * An accepted step 1 leads to the challenge, step 2 to the encrypted answer, and step 3 ends it
   * well. Another outcome, or an error on the way, ends it badly.
   */
  private async authListener(frame: Uint8Array) {
    this.log(`Auth frame [${frame.join(', ')}]`);
    if (frame.length < 3 || frame[0] !== 0x10) return;
    const [, step, outcome] = frame;
    const isAccepted = outcome === 1;
    try {
      // Awaited inside the try, so that a failed write reaches the catch below and ends the
      // waiting.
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
    // The 16 bytes after the three of the header are one AES block. The key is present, since
    // startMeasuring returns early without it.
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
    await this.setHeartRateMeasurementInterval();
    this.updateProgress(9);
  }

  protected override firstReadingDate() {
    // 1970 sets no practical limit to how far back a first reading goes.
    return new Date(0);
  }

  protected override heartRateText(rate: number) {
    // Whole rates get a decimal too: 70 becomes '70.0', while 80.5 stays '80.5'.
    return Number.isInteger(rate) ? rate.toFixed(1) : String(rate);
  }

  protected override nightsIn(minutes: readonly NotedMinute[]) {
    return nightsOfMiBand3(minutes);
  }
}

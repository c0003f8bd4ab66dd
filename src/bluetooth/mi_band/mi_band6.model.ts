/*
 * Reads a band that encrypts its talk with a key agreed anew for each connection. After
 * connecting, the driver subscribes to the band's messages, exchanges public keys, proves that it
 * knows the device key, sets clock and wearer, and then fetches oxygen and activity. Outgoing
 * messages pass through an encoder that cuts them into chunks; incoming chunks pass through a
 * decoder that hands whole payloads to the handler. That handler carries the handshake forward and
 * sets the flags for which the reading waits. The oxygen values have a date of their own, so that
 * they and the activity can fail independently.
 */
import { subDays } from 'date-fns';
import { MeasurementDataModel } from '@/models/measurement_data.model';
import { pause, waitWhile } from '@/utils/waiting';
import { type DatedReading, DeviceStatus } from '../generic_device.model';
import { ByteReader } from '../utils/byte_utils';
import { ChunkedDecoder } from '../utils/chunked_decoder';
import { ChunkedEncoder } from '../utils/chunked_encoder';
import { ConverterECDH } from '../utils/converter_ecdh';
import { CryptoUtils } from '../utils/crypto_utils';
import { UuidHandler } from '../uuid_handler';
import {
  currentTime,
  inBandService,
  MiBandCommandActivityDataType,
  MiBandModel,
  type Notes,
  userSettings,
} from './mi_band.model';
import { convertDateToByteList, getSecretKey, getUserInfo } from './mi_band_settings';
import { nightsOfMiBand6 } from './mi_band6_sleep';
import type { NotedMinute } from './noted_minutes';

const messagesFromBand = inBandService(UuidHandler.miBand6ChunkedRead);
const messagesToBand = inBandService(UuidHandler.miBand6ChunkedWrite);
const revision = (characteristic: string) => ({ service: UuidHandler.deviceInformation, characteristic });

const authentication = 0x82;
const authTimeoutMs = 5000;
/** Until the link carries more. */
const smallestMtu = 23;
/** In bytes: a time, the oxygen, and much that is of no use here. */
const oxygenLength = 65;

/** A band with a key of its own, which the server knows. The two agree on another one for each connection. */
export class MiBand6Model extends MiBandModel {
  /**
   * Typed as string and not as this literal, so that a subclass can have a key of its own.
   */
  protected readonly spLastReadingDateKey: string = 'miBand6LastReadingDate';
  protected readonly bytesPerMinute = 8;
  protected readonly transferForms = {
    isStart: (frame: Uint8Array) => frame.length === 15 && isSuccess(frame, 1),
    isEnd: (frame: Uint8Array) => frame.length === 3 && frame[0] === 0x10 && frame[1] === 2,
    whenEmpty: [3],
    whenOver: [3],
  };
  /**
   * The options go along with the chunks, so that a message kept out of the log stays out in its
   * parts too.
   */
  protected readonly encoder = new ChunkedEncoder(smallestMtu, (chunk, options) =>
    this.writeCharacteristic(messagesToBand, chunk, options),
  );
  private readonly decoder = new ChunkedDecoder((type, payload) => this.handlePayload(type, payload));
  private readonly ecdh = new ConverterECDH();
  /**
   * The fields of the base class are set before this one, which is why userDevice can be used
   * here.
   */
  private readonly deviceKey = getSecretKey(this.userDevice);
  private privateKey = new Uint8Array();
  /** The band has accepted the phone. */
  private authenticated = false;
  /** Well or badly. */
  private authAnswered = false;

  override async startMeasuring() {
    await super.startMeasuring();
    if (this.status !== DeviceStatus.connected) return;
    // Without a usable key the band is not asked for anything: the person is told, and the link is
    // closed.
    if (this.deviceKey) await this.readBand();
    else this.endWithoutKey('SecretKey is null or invalid!');
    await this.disconnect();
  }

  private async readBand() {
    await this.memory.reload();
    this.updateProgress(1);
    await pause(1000);
    const hardware = await this.readText(UuidHandler.hardwareRevisionCharacteristic);
    const software = await this.readText(UuidHandler.softwareRevisionCharacteristic);
    this.log(`hardwareRevision: ${hardware} softwareRevision: ${software}`);
    // Has to come before the handshake, whose answers arrive as these chunks.
    await this.enableNotifications(messagesFromBand, (chunk) => this.decoder.decode(chunk));
    this.updateProgress(2);
    await this.perform();
    this.updateProgress(3);
    // Nothing is left to tell here: a refusal has been reported by the handler, and after silence
    // doneReading stays unset.
    if (!this.authenticated) return;
    await this.setUp();
    this.updateProgress(8);
    const oxygen = await this.readOxygen();
    this.updateProgress(10);
    await this.tell(await this.readActivity(), oxygen);
  }

  private async readText(characteristic: string) {
    const bytes = await this.readCharacteristic(revision(characteristic));
    // A band that returns no bytes appears in the log as '-'.
    return String.fromCharCode(...bytes) || '-';
  }

  // Getting to know each other

  /** Ends when the band has answered, or will not. */
  private async perform() {
    const publicKey = this.generateKeyPair();
    this.log('Starting Authentication');
    // Four bytes of command and the public key of 48 make a message of 52 bytes.
    await this.sendProof([4, 2, 0, 2, ...publicKey]);
    await waitWhile(() => !this.authAnswered && this.status === DeviceStatus.connected, authTimeoutMs);
  }

  /** Another one for each connection. */
  private generateKeyPair(): Uint8Array {
    // Kept in the field because answerBand needs the same private key when the band replies. If no
    // public key follows from the drawn bytes, others are drawn.
    this.privateKey = crypto.getRandomValues(new Uint8Array(24));
    return this.ecdh.generatePublicKey(this.privateKey) ?? this.generateKeyPair();
  }

  /**
   * Keys and proofs go through here, so that they do not appear in the log.
   */
  private sendProof(payload: number[]) {
    return this.encoder.write(authentication, new Uint8Array(payload), { logData: false });
  }

  /**
   * An accepted command 4 brings the band's challenge and starts the answer; the waiting goes on.
   * Another payload of this type ends it, well if it accepts command 5. Other types are merely
   * logged.
   */
  protected async handlePayload(type: number, payload: Uint8Array) {
    this.log(`Payload received, type:${type}`);
    if (type !== authentication) return;
    if (isSuccess(payload, 4)) return this.answerBand(payload);
    this.authenticated = isSuccess(payload, 5);
    this.authAnswered = true;
    if (this.authenticated) return this.log('Authentication success');
    this.endWithoutKey(
      'Unhandled auth payload! Probably the auth key is wrong, or has changed. Check if the smartphone has the Zepp Life installed.',
    );
  }

  /** Proves to the band that the phone knows both keys: its own, and the one that follows from the secret. */
  private async answerBand(payload: Uint8Array) {
    // Three bytes of header, 16 drawn by the band and 48 of its public key: 67 in all.
    const reader = new ByteReader(payload.subarray(3), true);
    const [random, bandKey] = [reader.getBytes(16), reader.getBytes(48)];
    const sharedPoint = this.ecdh.generateSharedKey(this.privateKey, bandKey);
    if (!sharedPoint) throw new Error('The key of the band is no point of the curve');
    const secret = new ByteReader(sharedPoint, true);
    // The shared point serves twice: its first four bytes become the sequence number, and bytes 8
    // to 23, combined with the 16 of the device key, the session key.
    const sequenceNr = secret.getInt32();
    const sessionKey = sharedPoint.slice(8, 24).map((byte, index) => byte ^ this.deviceKey![index]);
    this.encoder.setEncryptionParameters(sequenceNr, sessionKey);
    // The same 16 bytes are encrypted with either key. With the command in front, the proof has 1
    // + 16 + 16 = 33 bytes.
    const answers = [this.deviceKey!, sessionKey].map((key) => CryptoUtils.encryptAES(random, key));
    await this.sendProof([5, ...answers.flatMap((answer) => [...answer])]);
  }

  private endWithoutKey(reason: string) {
    this.log(reason);
    this.measurementStream.add([MeasurementDataModel.noKey()]);
    // Counts as done although nothing was read, unlike a reading that broke off.
    this.doneReading = true;
  }

  protected async setUp() {
    this.updateProgress(4);
    await this.writeCharacteristic(currentTime, convertDateToByteList(new Date(), { withSeconds: true }));
    this.updateProgress(5);
    await this.writeCharacteristic(userSettings, getUserInfo());
    this.updateProgress(6);
    await this.setHeartRateMeasurementInterval();
  }

  // What it has noted

  private async readOxygen(): Promise<Notes> {
    const dateKey = `${this.spLastReadingDateKey}OfOxygen`;
    // Without a date for oxygen, the one of the activity serves. The band's times are whole
    // seconds, so both limits are cut to the second as well.
    const since = toTheSecond(this.memory.get(dateKey) ?? this.getLastReadingDate().getTime());
    // What the band notes in the present second comes the next time.
    const until = toTheSecond(Date.now());
    const found = await this.fetchRecordedData(MiBandCommandActivityDataType.spo2, new Date(since));
    // Stays null after a failed transfer as well as for an unknown version. An empty answer gives
    // an empty list and lets the date move on.
    const readings = found && this.parseSpO2Data(found.bytes);
    // The date of the activity may move on without it.
    if (!readings) return { readings: [], remembered: { [dateKey]: since } };
    // The start belongs to the range and the end does not, so a value at the border comes once.
    // Read at 10.4 seconds, one of second 10 waits for the next reading, which begins at 10.
    const isNew = ({ date }: DatedReading) => date.getTime() >= since && date.getTime() < until;
    return { readings: readings.filter(isNew), remembered: { [dateKey]: until } };
  }

  /** Null when it is written in an unknown way. */
  private parseSpO2Data(bytes: Uint8Array): DatedReading[] | null {
    if (bytes.length === 0) return [];
    const [version] = bytes;
    this.log(`version:${version}`);
    if (version !== 2) return null;
    const reader = new ByteReader(bytes.subarray(1), true);
    const readings: DatedReading[] = [];
    // An incomplete record at the end is left out: of 140 bytes after the version, two records use
    // 130.
    while (reader.bytes.length - reader.position >= oxygenLength) {
      const [seconds, percent] = [reader.getInt32(), reader.getInt8()];
      // Time and percentage take five bytes. The other 60 must be passed over before a value can
      // be skipped, or the next record would be read from the wrong place.
      reader.getBytes(oxygenLength - 5);
      this.log(`timestampSeconds:${seconds} spo2:${percent}`);
      if (percent < 1 || percent > 100) continue;
      readings.push({ reading: { BSO: String(percent) }, date: new Date(seconds * 1000) });
    }
    return readings;
  }

  protected override firstReadingDate() {
    // A first reading goes back one day.
    return subDays(new Date(), 1);
  }

  protected override heartRateText(rate: number) {
    // Rates are told as whole numbers: 58.6 becomes '59'.
    return String(Math.round(rate));
  }

  protected override nightsIn(minutes: readonly NotedMinute[]) {
    // Wrapped in a function, so that isTypeSleep keeps its this and a subclass can name other
    // kinds.
    return nightsOfMiBand6(minutes, (kind) => this.isTypeSleep(kind));
  }

  protected isTypeSleep(kind: number) {
    return [0xf0, 0xf9, 0xfa].includes(kind);
  }
}

/**
 * Rounds down: 10,999 becomes 10,000.
 */
const toTheSecond = (timeMs: number) => Math.floor(timeMs / 1000) * 1000;

/** Whether the band accepts what was asked by this command. */
export const isSuccess = (answer: Uint8Array, command: number) =>
  answer[0] === 0x10 && answer[1] === command && answer[2] === 1;

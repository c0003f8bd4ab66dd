/*
 * Sets up the band and answers its connection messages, leaving the rest to MiBand6Model. The
 * set-up writes the time straight to a characteristic; what follows goes through the encoder, the
 * greeting plain and the settings encrypted. Answers arrive in handlePayload, where one can change
 * the encoder's mtu and another calls for a reply.
 */
import { getISODay } from 'date-fns';
import { ByteReader } from '../utils/byte_utils';
import { currentTime } from './mi_band.model';
import { wearer } from './mi_band_settings';
import { isSuccess, MiBand6Model } from './mi_band6.model';

/** The types of the messages that a Mi Band 6 doesn't know. */
const connection = 21;
const userSettings = 23;
const heartRateSettings = 16;

/** In bytes: what a link can carry at once. */
const mtuLimits = { smallest: 23, largest: 517 };

/**
 * Low byte first: 2026 is 0x07ea and becomes [0xea, 0x07].
 */
const fromUint16 = (value: number) => [value & 0xff, (value >> 8) & 0xff];

/** It takes its settings as encrypted messages, after a greeting. */
export class MiBand7Model extends MiBand6Model {
  protected override readonly spLastReadingDateKey = 'miBand7LastReadingDate';
  protected override readonly transferForms = {
    isStart: (frame: Uint8Array) => frame.length >= 15 && isSuccess(frame, 1),
    isEnd: (frame: Uint8Array) => [3, 7].includes(frame.length) && frame[0] === 0x10 && frame[1] === 2,
    whenEmpty: [3, 9],
    whenOver: [3, 1],
  };

  protected override async setUp() {
    this.updateProgress(4);
    await this.writeCharacteristic(currentTime, setCurrentTimeWithService(new Date()));
    this.updateProgress(5);
    this.log('phase2Initialize...');
    await this.encoder.write(connection, new Uint8Array([1]));
    this.log('phase3Initialize...');
    await this.encoder.write(userSettings, getUserInfo(), { encrypt: true });
    this.updateProgress(6);
    await this.setHeartRateMeasurementInterval();
  }

  protected override async setHeartRateMeasurementInterval() {
    this.log('Set HeartRate measurement interval to 30 min');
    // The last byte is the interval in minutes.
    const everyHalfHour = new Uint8Array([5, 8, 2, 0, 1, 1, 0x10, 30]);
    await this.encoder.write(heartRateSettings, everyHalfHour, { encrypt: true });
  }

  protected override async handlePayload(type: number, payload: Uint8Array) {
    // The parent sees each payload first, also those of the connection.
    await super.handlePayload(type, payload);
    if (type === connection) await this.handle2021Connection(payload);
  }

  private async handle2021Connection(payload: Uint8Array) {
    const reader = new ByteReader(payload, true);
    const step = reader.getInt8();
    // The 3 bytes are the header of a Bluetooth LE write, which the MTU includes: an announced 244
    // makes 247.
    if (step === 2) this.takeMtu(reader.getInt16() + 3);
    if (step === 3) {
      this.log('Got unknown 3, replying with unknown 4');
      await this.encoder.write(connection, new Uint8Array([4]));
    }
  }

  private takeMtu(mtu: number) {
    this.log(`Device announced MTU change: ${mtu}`);
    // Outside 23 to 517 the announcement is only logged and the encoder keeps its mtu.
    if (mtu >= mtuLimits.smallest && mtu <= mtuLimits.largest) this.encoder.mtu = mtu;
  }

  protected override isTypeSleep(kind: number) {
    return kind === 120;
  }
}

/** In local time, with the time zone in quarters of an hour. */
function setCurrentTimeWithService(date: Date) {
  // getMonth counts from 0, so March is 2 and is sent as 3.
  const day = [...fromUint16(date.getFullYear()), date.getMonth() + 1, date.getDate()];
  const time = [date.getHours(), date.getMinutes(), date.getSeconds(), getISODay(date)];
  // getTimezoneOffset is negative east of UTC, hence the minus: UTC+5:30 gives -330 and so 22.
  // West of it the byte wraps: UTC-5 gives -20, stored as 236.
  const quartersFromUtc = Math.trunc(-date.getTimezoneOffset() / 15);
  return new Uint8Array([...day, ...time, 0, 8, quartersFromUtc]);
}

/** The same for every wearer, as for the older bands. */
function getUserInfo() {
  const start = [0x01, 0x4f, 0x07, 0x00, 0x00, 0xd0, 0x07, 0x01, 0x01, 0x00, 0xaf, 0x00, 0x80, 0x3e];
  const name = new TextEncoder().encode('unknown');
  return new Uint8Array([...start, ...wearer, 0, 0, 0, 0, ...name, 0, 9, 0, 0]);
}

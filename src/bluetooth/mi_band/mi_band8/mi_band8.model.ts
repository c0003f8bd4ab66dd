/*
 * Reads a band in one session: listen, authenticate with the key, set the clock, fetch the files
 * that are new, tell their readings and disconnect. What arrives on a characteristic passes
 * through its channel to a handler, which sends commands on to the auth or the health part by
 * their type. The session itself only waits, watching the flags that those parts set. Dates kept
 * in memory mark where the next session goes on.
 */
import { min, subHours } from 'date-fns';
import { MeasurementDataModel } from '@/models/measurement_data.model';
import type { MeasurementDeviceModel } from '@/models/measurement_device.model';
import type { Characteristic, PeripheralHandle } from '@/platform/bluetooth/bluetooth_central';
import * as Utils from '@/utils/utils';
import { waitWhile, waitWhileHeard } from '@/utils/waiting';
import { DeviceStatus, GenericDeviceModel } from '../../generic_device.model';
import { UuidHandler } from '../../uuid_handler';
import { getSecretKey } from '../mi_band_settings';
import { type Period, readingsIn } from './activity_files';
import { Command, group } from './messages/command';
import { MiBand8Auth } from './mi_band8_auth';
import { MiBand8Health } from './mi_band8_health';
import { clockCommand } from './mi_band8_system';
import { Miband8Characteristic } from './miband8_characteristic';

const inService = (characteristic: string) => ({ service: UuidHandler.miBand8Service, characteristic });
const commandRead = inService(UuidHandler.miBand8CommandReadCharacteristic);
const commandWrite = inService(UuidHandler.miBand8CommandWriteCharacteristic);
const activity = inService(UuidHandler.miBand8ActivityDataCharacteristic);
const dataUpload = inService(UuidHandler.miBand8DataUploadCharacteristic);

/**
 * Names under which the dates are remembered, in milliseconds. Under another name the old date
 * would not be found, and the band would be read as if for the first time.
 */
const lastReadingDateKey = 'miBand8LastReadingDate';
const lastSleepReadingDateKey = 'miBand8LastSleepReadingDate';
const lastSleepFileKey = 'miBand8LastSleepFile';

const authTimeoutMs = 10_000;
/** So long the band may be silent while its files are fetched. */
const silenceMs = 120_000;
/** A band that is read for the first time tells so much. */
const firstHours = 24;

/**
 * A fitness band that notes in files what its wearer does. It speaks to whoever knows its key, and tells
 * what is new since the last time.
 */
export class MiBand8Model extends GenericDeviceModel {
  /**
   * Has to come before the channels, because channel() takes this.auth at once. The health part
   * may follow them, as it is looked up only when a payload arrives.
   */
  private readonly auth = new MiBand8Auth((message) => this.log(message));
  private readonly commandReader = this.channel(commandRead, (payload) => this.handleCommandBytes(payload));
  private readonly commandWriter = this.channel(commandWrite, (payload) => this.handleCommandBytes(payload));
  private readonly activityData = this.channel(activity, (payload) =>
    this.health.handleActivityBytes(payload),
  );
  private readonly health = new MiBand8Health({
    send: (command) => this.commandWriter.write(command),
    log: (message) => this.log(message),
    updateProgress: (percent) => this.updateProgress(percent),
    giveUp: (reason) => this.giveUp(reason),
  });
  /**
   * When the band last sent anything, in milliseconds. listen() renews it, and the wait in
   * fetchNotes() measures silence from it.
   */
  private heardAt = 0;

  constructor(rssi: number, device: PeripheralHandle, userDevice: MeasurementDeviceModel) {
    super(rssi, device, userDevice, { passiveModeCoolDown: 120 });
  }

  override async startMeasuring() {
    await super.startMeasuring();
    if (this.status !== DeviceStatus.connected) return;
    const secretKey = getSecretKey(this.userDevice);
    // Set on each run, so that it is cleared once a key has been entered.
    this.lacksKey = secretKey === null;
    if (secretKey) await this.read(secretKey);
    else this.concludeWith(MeasurementDataModel.noData(), 'SecretKey is null!');
    await this.disconnect();
  }

  private async read(secretKey: Uint8Array) {
    this.updateProgress(1);
    // Listening starts before the handshake, since the answers come as notifications and would
    // otherwise be missed.
    await this.listen(commandRead, (frame) => this.commandReader.onCharacteristicChanged(frame));
    await this.listen(commandWrite, (frame) => this.commandWriter.onCharacteristicChanged(frame));
    await this.listen(activity, (frame) => this.activityData.onCharacteristicChanged(frame));
    await this.listen(dataUpload, (payload) => this.handleCommandBytes(payload));
    this.updateProgress(2);
    await this.authenticate(secretKey);
    this.updateProgress(4);
    if (this.auth.refused) this.concludeWith(MeasurementDataModel.noKey(), 'The band has another key');
    // Also ends here after a timeout or a lost connection. Then no marker is added and doneReading
    // is not set.
    if (!this.auth.authenticated) return;
    const now = new Date();
    this.log(`Set date time to ${now}`);
    await this.commandWriter.write(clockCommand(now));
    this.updateProgress(5);
    await this.fetchNotes();
  }

  /** Ends when the band has answered, or will not. */
  private async authenticate(secretKey: Uint8Array) {
    const { auth } = this;
    await this.commandWriter.write(auth.startEncryptedHandshake(secretKey));
    this.updateProgress(3);
    // The flags change in handleCommand() while this waits. A refusal or a lost connection ends
    // the wait early, and the caller looks at the flags to learn which it was.
    const isOpen = () => !auth.authenticated && !auth.refused && this.isConnected;
    await waitWhile(isOpen, authTimeoutMs);
  }

  private async fetchNotes() {
    // `until` is fixed before fetching and becomes the next `since`. With a session that asks up
    // to 12:00, a note made at 12:01 while files still arrive is left to the next one.
    const period = { ...(await this.getLastReadingDate()), until: new Date() };
    // Gives the band the full time of silence from here on, however long ago it last spoke.
    this.heardAt = Date.now();
    await this.health.fetchActivity(period);
    this.updateProgress(6);
    const isFetching = () => this.health.fetching && this.isConnected;
    await waitWhileHeard(isFetching, silenceMs, () => this.heardAt);
    // Still fetching means that the band fell silent. Nothing is told or remembered then, so the
    // next session asks for the same period again.
    if (!this.health.fetching && this.isConnected) await this.tell(period);
  }

  /** All or nothing: what is told is not asked for again, and what is asked for again was not told. */
  private async tell(period: Period) {
    const { readings, sleepSince, sleepFile } = readingsIn(this.health.files, period, (message) =>
      this.log(message),
    );
    if (readings.length === 0) this.measurementStream.add([MeasurementDataModel.noData()]);
    // The dates are handed over even without readings, so an empty period is not asked for again.
    // Without a new sleep file its key is left out rather than set to null.
    await this.deliverOnce(readings, {
      [lastReadingDateKey]: period.until.getTime(),
      [lastSleepReadingDateKey]: sleepSince.getTime(),
      ...(sleepFile && { [lastSleepFileKey]: sleepFile.getTime() }),
    });
    this.doneReading = true;
  }

  private async getLastReadingDate() {
    // The background service may have read the same band.
    await this.memory.reload();
    const now = new Date();
    // A clock that was set back leaves dates ahead: until then the band would have nothing to tell.
    const remembered = (key: string) => {
      const date = this.memory.get(key);
      // null lets the fallbacks below take over. A remembered 15:00 on a clock that now says 14:00
      // becomes 14:00.
      return date === undefined ? null : min([date, now]);
    };
    // Without a remembered date, a session at noon starts from noon the day before. Sleep falls
    // back to the same start, while a missing sleep file stays null.
    const since = remembered(lastReadingDateKey) ?? subHours(now, firstHours);
    return {
      since,
      sleepSince: remembered(lastSleepReadingDateKey) ?? since,
      sleepFile: remembered(lastSleepFileKey),
    };
  }

  private handleCommandBytes(payload: Uint8Array | null) {
    if (!payload) return this.log('Got null payload!');
    // Covers the handling as well as the parsing: whatever a handler throws at once is logged, and
    // the next payload is still handled.
    try {
      this.handleCommand(Command.fromBuffer(payload));
    } catch (error) {
      this.log(`Failed parsing command: ${error}`);
    }
  }

  private handleCommand(command: Command) {
    this.log(`Type:${command.type} Subtype:${command.subtype}`);
    if (command.type === group.health) return this.health.handleHealthCommand(command);
    if (command.type !== group.auth) return this.log(`Unknown command type ${command.type}`);
    const answer = this.auth.handleAuthCommand(command);
    // Not awaited, since this runs inside a notification. If the write fails it is logged, and the
    // wait in authenticate() runs into its timeout.
    if (answer) this.commandWriter.write(answer).catch(Utils.logFailure);
  }

  /**
   * Ties frames to one characteristic: what is written goes out where the answers are heard. All
   * channels share the one auth object.
   */
  private channel(at: Characteristic, handler: (payload: Uint8Array | null) => void) {
    return new Miband8Characteristic({
      auth: this.auth,
      // Keys and nonces are in there.
      write: (frame) => this.writeCharacteristic(at, frame, { logData: false }),
      log: (message) => this.log(message),
      handler,
    });
  }

  private listen(at: Characteristic, listener: (value: Uint8Array) => void) {
    return this.enableNotifications(at, (value) => {
      // Noted before the listener runs, so that a frame counts as a sign of life even if nothing
      // can be made of it.
      this.heardAt = Date.now();
      listener(value);
    });
  }

  /**
   * For endings that are final without readings: the marker takes their place and the reading
   * counts as done.
   */
  private concludeWith(marker: MeasurementDataModel, reason: string) {
    this.log(reason);
    this.measurementStream.add([marker]);
    this.doneReading = true;
  }

  /**
   * Disconnecting is what stops the session: the waits see that isConnected is false, and
   * fetchNotes() then skips tell(). doneReading is left alone, as nothing was delivered.
   */
  private giveUp(reason: string) {
    this.log(reason);
    this.disconnect().catch(Utils.logFailure);
  }

  private get isConnected() {
    return this.status === DeviceStatus.connected;
  }
}

/*
 * Scans for, connects to and exchanges values with the emulated devices on a shelf, and reports
 * sightings, values and lost links to its listener. A link begins in `connect`, which polls until
 * the device advertises and then stores a `Connection`; reads, writes and new subscriptions look
 * that up and fail without it. A wanted `disconnect` is silent, while a link lost by the device or
 * through `dropEverything` is reported as well. The `isOver` flag is how a timeout or a disconnect
 * stops an attempt that is still going on.
 */
import type { Characteristic, Sighting } from '@/platform/bluetooth/bluetooth_central';
import { pause } from '@/utils/waiting';
import type { DeviceShelf } from '../devices/device_shelf';
import type { DeviceLink, EmulatedDevice } from '../devices/emulated_device';

const sightingIntervalMs = 250;

class Connection {
  /** By the subscription's number. */
  readonly subscriptions = new Map<number, Characteristic>();
  private readonly end = new AbortController();

  constructor(readonly device: EmulatedDevice) {}

  /** What is under way when the connection ends fails. */
  run<T>(work: (device: EmulatedDevice) => Promise<T>): Promise<T> {
    // Settles with whichever comes first, the work or the abort. The listener is removed
    // afterwards, since one connection can carry many operations.
    return new Promise((resolve, reject) => {
      const fail = () => reject(new Error(`The connection to ${this.device.remoteId} has ended`));
      this.end.signal.addEventListener('abort', fail);
      work(this.device)
        .then(resolve, reject)
        .finally(() => this.end.signal.removeEventListener('abort', fail));
    });
  }

  close() {
    this.device.disconnected();
    this.end.abort();
  }
}

interface RadioListener {
  onSightings(sightings: Sighting[]): void;
  onValue(subscription: number, bytes: Uint8Array): void;
  onLinkLost(remoteId: string): void;
}

const isSame = (a: Characteristic, b: Characteristic) =>
  a.service === b.service && a.characteristic === b.characteristic;

/** One application context's use of the phone's Bluetooth adapter. */
export class Radio {
  private readonly connections = new Map<string, Connection>();
  private readonly attempts = new Map<string, { isOver: boolean }>();
  private scan: ReturnType<typeof setInterval> | undefined;

  constructor(
    private readonly shelf: DeviceShelf,
    private readonly isUsable: () => boolean,
    private readonly listener: RadioListener,
  ) {}

  startScan(remoteIds?: string[]) {
    this.checkUsable();
    // One scan at a time: without this the old interval would go on reporting with its own filter.
    this.stopScan();
    // An empty list filters no more than a missing one, and a round that finds nothing reports
    // nothing.
    const look = () => {
      const sightings = this.shelf.devices
        .filter(
          (device) => device.isAdvertising && (!remoteIds?.length || remoteIds.includes(device.remoteId)),
        )
        .map(({ remoteId, name, rssi }) => ({ device: { remoteId, name }, rssi }));
      if (sightings.length) this.listener.onSightings(sightings);
    };
    this.scan = setInterval(look, sightingIntervalMs);
    look();
  }

  stopScan() {
    clearInterval(this.scan);
  }

  connectedDevices() {
    return [...this.connections.values()].map(({ device: { remoteId, name } }) => ({ remoteId, name }));
  }

  /** Waits for a device that is out of reach, as a phone does, until the time is over. */
  async connect(remoteId: string, timeoutMs: number) {
    this.checkUsable();
    if (this.connections.has(remoteId)) return;
    const attempt = { isOver: false };
    this.attempts.set(remoteId, attempt);
    await Promise.race([this.connectWhenInReach(remoteId, attempt), pause(timeoutMs)]);
    // Ends the loop that lost the race; otherwise it could still connect the device after the
    // caller was told that it failed.
    attempt.isOver = true;
    if (!this.connections.has(remoteId))
      throw new Error(`No connection to ${remoteId} within ${timeoutMs} ms`);
  }

  disconnect(remoteId: string) {
    const attempt = this.attempts.get(remoteId);
    // A connect that still waits for the device to come into reach then fails within about 50 ms
    // instead of at its timeout.
    if (attempt) attempt.isOver = true;
    const connection = this.connections.get(remoteId);
    // Gone from the map before it is closed, so that a `lose` from the device meanwhile finds
    // nothing and reports no lost link.
    this.connections.delete(remoteId);
    connection?.close();
  }

  async services(remoteId: string) {
    return [...(await this.connection(remoteId).run((device) => device.discoverServices()))];
  }

  read(remoteId: string, at: Characteristic) {
    return this.connection(remoteId).run((device) => device.read(at));
  }

  write(remoteId: string, at: Characteristic, bytes: Uint8Array, withResponse: boolean) {
    return this.connection(remoteId).run((device) => device.write(at, bytes, withResponse));
  }

  async subscribe(remoteId: string, at: Characteristic, subscription: number) {
    const connection = this.connection(remoteId);
    // Before the device is asked, so that a value it sends at once finds its subscription.
    connection.subscriptions.set(subscription, at);
    await connection.run((device) => device.subscribe(at));
  }

  async unsubscribe(subscription: number) {
    for (const { device, subscriptions } of this.connections.values()) {
      const at = subscriptions.get(subscription);
      if (!at) continue;
      subscriptions.delete(subscription);
      // Two subscriptions can share one characteristic; the device is told to stop only when the
      // last of them has gone.
      if (![...subscriptions.values()].some((other) => isSame(at, other))) await device.unsubscribe(at);
    }
  }

  /** The adapter was switched off, or the application has ended. */
  dropEverything() {
    this.stopScan();
    for (const attempt of this.attempts.values()) attempt.isOver = true;
    for (const remoteId of [...this.connections.keys()]) this.lose(remoteId);
  }

  private async connectWhenInReach(remoteId: string, attempt: { isOver: boolean }) {
    while (!this.shelf.find(remoteId)?.isAdvertising) {
      await pause(sightingIntervalMs / 5);
      if (attempt.isOver) return;
    }
    const device = this.shelf.find(remoteId)!;
    const connection = new Connection(device);
    await device.connect(this.linkOf(connection));
    // The time may have run out, or a disconnect come, while the device was connecting; the link
    // is then given back instead of stored.
    if (attempt.isOver) device.disconnected();
    else this.connections.set(remoteId, connection);
  }

  private linkOf(connection: Connection): DeviceLink {
    return {
      notify: (at, bytes) => {
        for (const [subscription, subscribed] of connection.subscriptions) {
          if (isSame(at, subscribed)) this.listener.onValue(subscription, bytes);
        }
      },
      lose: () => {
        // A late call from an earlier connection must not end a newer one to the same device.
        if (this.connections.get(connection.device.remoteId) === connection)
          this.lose(connection.device.remoteId);
      },
    };
  }

  private lose(remoteId: string) {
    this.disconnect(remoteId);
    this.listener.onLinkLost(remoteId);
  }

  private connection(remoteId: string) {
    const connection = this.connections.get(remoteId);
    if (!connection) throw new Error(`${remoteId} is not connected`);
    return connection;
  }

  private checkUsable() {
    if (!this.isUsable()) throw new Error('Bluetooth is switched off or not allowed');
  }
}

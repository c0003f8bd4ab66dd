import type { Characteristic, Sighting } from '@/platform/bluetooth/bluetooth_central';
import type { DeviceShelf } from '../devices/device_shelf';
import type { DeviceLink, EmulatedDevice } from '../devices/emulated_device';

const sightingIntervalMs = 250;

interface Connection {
  device: EmulatedDevice;
  /** By the subscription's number. */
  subscriptions: Map<number, Characteristic>;
}

interface RadioListener {
  onSightings(sightings: Sighting[]): void;
  onValue(subscription: number, bytes: Uint8Array): void;
  onLinkLost(remoteId: string): void;
}

const isSame = (a: Characteristic, b: Characteristic) =>
  a.service === b.service && a.characteristic === b.characteristic;

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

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
    this.stopScan();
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
    await Promise.race([this.connectWhenInReach(remoteId, attempt), wait(timeoutMs)]);
    attempt.isOver = true;
    if (!this.connections.has(remoteId))
      throw new Error(`No connection to ${remoteId} within ${timeoutMs} ms`);
  }

  disconnect(remoteId: string) {
    const attempt = this.attempts.get(remoteId);
    if (attempt) attempt.isOver = true;
    const connection = this.connections.get(remoteId);
    this.connections.delete(remoteId);
    connection?.device.disconnected();
  }

  services(remoteId: string) {
    return [...this.device(remoteId).services];
  }

  read(remoteId: string, at: Characteristic) {
    return this.device(remoteId).read(at);
  }

  write(remoteId: string, at: Characteristic, bytes: Uint8Array, withResponse: boolean) {
    return this.device(remoteId).write(at, bytes, withResponse);
  }

  async subscribe(remoteId: string, at: Characteristic, subscription: number) {
    const { device, subscriptions } = this.connection(remoteId);
    subscriptions.set(subscription, at);
    await device.subscribe(at);
  }

  async unsubscribe(subscription: number) {
    for (const { device, subscriptions } of this.connections.values()) {
      const at = subscriptions.get(subscription);
      if (!at) continue;
      subscriptions.delete(subscription);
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
      await wait(sightingIntervalMs / 5);
      if (attempt.isOver) return;
    }
    const device = this.shelf.find(remoteId)!;
    const connection: Connection = { device, subscriptions: new Map() };
    await device.connect(this.linkOf(connection));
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

  private device(remoteId: string) {
    return this.connection(remoteId).device;
  }

  private checkUsable() {
    if (!this.isUsable()) throw new Error('Bluetooth is switched off or not allowed');
  }
}

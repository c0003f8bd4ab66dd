import { ChangeNotifier } from '@/core/domain/change_notifier';
import type { Characteristic, GattCharacteristic, GattService } from '@/platform/bluetooth/bluetooth_central';
import { pause } from '@/utils/waiting';

/** The device's end of a connection. */
export interface DeviceLink {
  /** Sends a value to the phone, which passes it on if the application has subscribed. */
  notify(at: Characteristic, bytes: Uint8Array): void;
  /** Breaks the connection, as a device does that switches itself off or goes out of reach. */
  lose(): void;
}

/** What went over the air, in either direction. */
export interface Packet {
  kind: 'connect' | 'discover' | 'subscribe' | 'read' | 'write' | 'notify';
  characteristic: string | null;
  bytes: readonly number[];
}

/** What can happen to a packet, with the words of the panel. */
export const mishaps = {
  refuse: 'is refused',
  loseLink: 'loses the link',
  silence: 'is never answered',
  damage: 'is cut short',
};

export interface Fault {
  /** Counted from 1, which is the connection itself. */
  packet: number;
  mishap: keyof typeof mishaps;
}

type Access = 'read' | 'write' | 'writeWithoutResponse' | 'notify';

const nothing: Uint8Array = new Uint8Array();

const notificationLength = 20;

export const gattService = (uuid: string, characteristics: Record<string, Access[]>): GattService => ({
  uuid,
  characteristics: Object.entries(characteristics).map(([characteristic, access]) => ({
    uuid: characteristic,
    canRead: access.includes('read'),
    canWrite: access.includes('write'),
    canWriteWithoutResponse: access.includes('writeWithoutResponse'),
    canNotify: access.includes('notify'),
  })),
});

/**
 * A Bluetooth Low Energy device on the desk. Each model adds its services and what it sends: by itself in
 * `tellReading`, or as the answer to what the phone writes.
 */
export abstract class EmulatedDevice<Quantity extends string = string> extends ChangeNotifier {
  abstract name: string | null;
  /** What it has measured last. Not a number: the measurement failed. */
  abstract reading: Record<Quantity, number>;
  abstract readonly units: Record<Quantity, string>;
  /** What the panel says about it. */
  remark = '';
  rssi = -55;
  isOn = false;
  /** Before each packet. */
  delayMs = 0;
  fault: Fault | null = null;
  /** Those of the latest connection; more come while it lasts. */
  packets: Packet[] = [];
  protected abstract readonly services: readonly GattService[];
  /** For a device that switches itself off once the phone has gone with what it measured. */
  protected hasToldAll = false;
  private link: DeviceLink | null = null;
  private readonly followed = new Set<string>();

  /** The address is written with colons. */
  constructor(readonly remoteId: string) {
    super();
  }

  get isConnected() {
    return this.link !== null;
  }

  /** Whether phones in reach can see it now. */
  get isAdvertising() {
    return this.isOn && !this.isConnected;
  }

  /** The bytes that the phone wrote, write by write. */
  get written() {
    return this.packets.filter(({ kind }) => kind === 'write').map(({ bytes }) => bytes);
  }

  // What a person does with it

  /** The device switches itself on to measure, and is then ready to tell what it found. */
  measure(reading: Partial<Record<Quantity, number>> = {}) {
    this.reading = { ...this.reading, ...reading };
    this.isOn = true;
    this.hasToldAll = false;
    this.notifyListeners();
    if (this.followed.size) void this.tellReading();
  }

  /** Without measuring: the phone finds what the device has kept. */
  switchOn() {
    this.isOn = true;
    this.notifyListeners();
  }

  switchOff() {
    this.isOn = false;
    this.hangUp();
    this.notifyListeners();
  }

  /** Changes a setting and shows it on the panel. */
  change(settings: Partial<Pick<EmulatedDevice, 'name' | 'rssi' | 'delayMs' | 'fault'>>) {
    Object.assign(this, settings);
    this.notifyListeners();
  }

  // What a phone does with it. A promise that is rejected fails at the phone.

  async connect(link: DeviceLink): Promise<void> {
    this.packets = [];
    await this.receive('connect');
    this.link = link;
    this.notifyListeners();
  }

  /** The connection has ended, whoever ended it. */
  disconnected() {
    this.link = null;
    this.followed.clear();
    if (this.hasToldAll) this.isOn = false;
    this.notifyListeners();
  }

  async discoverServices(): Promise<readonly GattService[]> {
    await this.receive('discover');
    return this.services;
  }

  async read(at: Characteristic): Promise<Uint8Array> {
    this.check(at, 'canRead');
    await this.receive('read', at);
    return new Uint8Array(this.answerRead(at));
  }

  async write(at: Characteristic, bytes: Uint8Array, withResponse: boolean): Promise<void> {
    this.check(at, withResponse ? 'canWrite' : 'canWriteWithoutResponse');
    const received = await this.receive('write', at, bytes);
    // The phone learns first that its bytes have arrived.
    setTimeout(() => this.answerWrite(at, [...received]));
  }

  async subscribe(at: Characteristic): Promise<void> {
    this.check(at, 'canNotify');
    await this.receive('subscribe', at);
    this.followed.add(at.characteristic);
    setTimeout(() => void this.tellReading());
  }

  async unsubscribe(at: Characteristic): Promise<void> {
    this.followed.delete(at.characteristic);
  }

  // What a model adds

  /** For a device that tells by itself what it measured, once the phone listens. */
  protected async tellReading(): Promise<void> {}

  protected answerWrite(_at: Characteristic, _bytes: number[]) {}

  protected answerRead(_at: Characteristic): number[] {
    return [];
  }

  protected hangUp() {
    this.link?.lose();
  }

  protected async notify(at: Characteristic, bytes: number[]) {
    const { link } = this;
    const sent = await this.pass('notify', at, new Uint8Array(bytes));
    if (sent && this.followed.has(at.characteristic)) link?.notify(at, sent);
  }

  /** For what is longer than a notification. */
  protected async notifyInParts(at: Characteristic, bytes: number[]) {
    for (let start = 0; start < bytes.length; start += notificationLength) {
      await this.notify(at, bytes.slice(start, start + notificationLength));
    }
  }

  private async receive(kind: Packet['kind'], at?: Characteristic, bytes = nothing) {
    const received = await this.pass(kind, at, bytes);
    if (!received) throw new Error(`${this.name} did not accept this: ${kind}`);
    return received;
  }

  /** Answers what arrives at the other end, or null when nothing does. */
  private async pass(kind: Packet['kind'], at?: Characteristic, bytes = nothing): Promise<Uint8Array | null> {
    this.packets.push({ kind, characteristic: at?.characteristic ?? null, bytes: [...bytes] });
    const mishap = this.fault?.packet === this.packets.length ? this.fault.mishap : null;
    this.notifyListeners();
    if (this.delayMs) await pause(this.delayMs);
    if (mishap === 'loseLink') this.hangUp();
    if (mishap === 'refuse' || mishap === 'loseLink') return null;
    if (mishap === 'silence') return new Promise(() => {});
    return mishap === 'damage' ? bytes.slice(0, bytes.length / 2) : bytes;
  }

  private check({ service, characteristic }: Characteristic, access: keyof GattCharacteristic) {
    const found = this.services
      .find(({ uuid }) => uuid === service)
      ?.characteristics.find(({ uuid }) => uuid === characteristic);
    if (!found?.[access]) throw new Error(`${this.name} has no such characteristic: ${characteristic}`);
  }
}

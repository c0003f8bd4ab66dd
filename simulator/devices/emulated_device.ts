import type { Characteristic, GattService } from '@/platform/bluetooth/bluetooth_central';

/** The device's end of a connection. */
export interface DeviceLink {
  /** Sends a value to the phone, which passes it on if the application has subscribed. */
  notify(at: Characteristic, bytes: Uint8Array): void;
  /** Breaks the connection, as a device does that switches itself off or goes out of reach. */
  lose(): void;
}

/** A Bluetooth Low Energy device that lies on the desk. A promise that it rejects fails at the phone. */
export interface EmulatedDevice {
  /** Its address, with colons. */
  readonly remoteId: string;
  readonly name: string | null;
  readonly rssi: number;
  /** Whether phones in reach can see it now. */
  readonly isAdvertising: boolean;
  readonly services: readonly GattService[];
  connect(link: DeviceLink): Promise<void>;
  read(at: Characteristic): Promise<Uint8Array>;
  write(at: Characteristic, bytes: Uint8Array, withResponse: boolean): Promise<void>;
  subscribe(at: Characteristic): Promise<void>;
  unsubscribe(at: Characteristic): Promise<void>;
  /** The connection has ended, whoever ended it. */
  disconnected(): void;
}

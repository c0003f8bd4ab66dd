import { CurrentStream, EventStream } from '@/utils/event_stream';
import type { AdapterState, BluetoothCentral } from './bluetooth_central';

const refuse = () => Promise.reject(new Error('This phone has no Bluetooth'));

/** The answers of a phone without Bluetooth. */
export const noBluetooth = (): BluetoothCentral => ({
  isSupported: false,
  adapterState: new CurrentStream<AdapterState>('unavailable'),
  isScanning: new CurrentStream(false),
  sightings: new EventStream(),
  startScan: refuse,
  stopScan: async () => {},
  connectedDevices: async () => [],
  linkState: () => new CurrentStream<'connected' | 'disconnected'>('disconnected'),
  connect: refuse,
  disconnect: async () => {},
  discoverServices: refuse,
  read: refuse,
  write: refuse,
  subscribe: refuse,
});

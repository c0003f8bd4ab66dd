/*
 * Offers the application's Bluetooth interface by passing requests to the phone over its link, and
 * keeps on this side whether a scan runs, each device's link state, unfinished writes and who
 * listens to which subscription. Values come back as events with a subscription number, by which
 * `subscribers` finds the callback. A link ends in `onLinkEnd`, whether the phone reported it or
 * the application asked for it.
 */
import type { AdapterState, BluetoothCentral } from '@/platform/bluetooth/bluetooth_central';
import { CurrentStream } from '@/utils/event_stream';
import { pause } from '@/utils/waiting';
import type { PhoneLink } from './phone_link';

type LinkState = 'connected' | 'disconnected';

/** A write that hangs must not keep the link open for ever. */
const longestFarewellMs = 5000;

/** The phone's Bluetooth adapter, which finds the emulated devices on the desk. */
export function simulatedBluetooth(phone: PhoneLink): BluetoothCentral {
  const isScanning = new CurrentStream(false);
  const links = new Map<string, CurrentStream<LinkState>>();
  const writes = new Map<string, Set<Promise<void>>>();
  const subscribers = new Map<number, { remoteId: string; onValue: (bytes: Uint8Array) => void }>();
  let subscriptions = 0;
  let scanEnd: ReturnType<typeof setTimeout> | undefined;

  const linkState = (remoteId: string) => {
    // The stream is kept, so all who ask for one device see the same changes, even if they ask
    // before it connects.
    const state = links.get(remoteId) ?? new CurrentStream<LinkState>('disconnected');
    links.set(remoteId, state);
    return state;
  };

  function onLinkEnd(remoteId: string) {
    // Values still on their way then find no subscriber and are dropped.
    for (const [subscription, subscriber] of subscribers) {
      if (subscriber.remoteId === remoteId) subscribers.delete(subscription);
    }
    linkState(remoteId).add('disconnected');
  }

  async function stopScan() {
    clearTimeout(scanEnd);
    isScanning.add(false);
    await phone.call('stopScan');
  }

  const adapterState = phone.follow<AdapterState>(({ isBluetoothOn }) => (isBluetoothOn ? 'on' : 'off'));
  adapterState.listen((state) => {
    if (state === 'on') return;
    clearTimeout(scanEnd);
    isScanning.add(false);
  });
  phone.on('linkLost').listen(({ remoteId }) => onLinkEnd(remoteId));
  phone.on('value').listen(({ subscription, bytes }) => subscribers.get(subscription)?.onValue(bytes));

  return {
    isSupported: true,
    adapterState,
    isScanning,
    sightings: phone.on('sightings'),
    async startScan({ remoteIds, timeoutMs }) {
      await phone.call('startScan', remoteIds);
      // Only after the phone has accepted: a refused scan does not show as running.
      isScanning.add(true);
      // Otherwise the timer of an earlier scan would cut this one short.
      clearTimeout(scanEnd);
      scanEnd = setTimeout(() => void stopScan(), timeoutMs);
    },
    stopScan,
    connectedDevices: () => phone.call('connectedDevices'),
    linkState,
    async connect(remoteId, { timeoutMs }) {
      await phone.call('connect', remoteId, timeoutMs);
      linkState(remoteId).add('connected');
    },
    async disconnect(remoteId) {
      // Writes get up to 5 seconds to finish, as the disconnect would make them fail; one that
      // fails by itself does not hold it up.
      await Promise.race([Promise.allSettled(writes.get(remoteId) ?? []), pause(longestFarewellMs)]);
      await phone.call('disconnect', remoteId);
      // The phone sends no `linkLost` for a disconnect that was asked for.
      onLinkEnd(remoteId);
    },
    discoverServices: (remoteId) => phone.call('discoverServices', remoteId),
    read: (remoteId, at) => phone.call('read', remoteId, at),
    async write(remoteId, at, bytes, withResponse) {
      const pending = writes.get(remoteId) ?? new Set();
      writes.set(remoteId, pending);
      const write = phone.call('write', remoteId, at, bytes, withResponse);
      pending.add(write);
      await write.finally(() => pending.delete(write));
    },
    async subscribe(remoteId, at, onValue) {
      subscriptions += 1;
      const subscription = subscriptions;
      // Before the call, since a value can arrive ahead of its answer.
      subscribers.set(subscription, { remoteId, onValue });
      await phone.call('subscribe', remoteId, at, subscription);
      return async () => {
        subscribers.delete(subscription);
        await phone.call('unsubscribe', subscription);
      };
    },
  };
}

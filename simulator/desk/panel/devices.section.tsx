import type { DeviceShelf } from '../../devices/device_shelf';
import { Section } from '../controls';
import { useFollow } from '../use_follow';

/** The Bluetooth devices in reach of the phones. */
export function DevicesSection({ shelf }: { shelf: DeviceShelf }) {
  const { devices } = useFollow(shelf);
  if (!devices.length) return null;
  return (
    <Section title="Bluetooth devices" isOpen>
      {devices.map(({ remoteId, name, isAdvertising }) => (
        <p key={remoteId} className="flex justify-between">
          <b>{name ?? 'No name'}</b> {remoteId} {isAdvertising ? 'can be found' : 'silent'}
        </p>
      ))}
    </Section>
  );
}

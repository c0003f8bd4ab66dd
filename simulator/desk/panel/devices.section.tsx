import type { FormEvent } from 'react';
import { useController } from '@/core/domain/use_controller';
import type { DeviceShelf } from '../../devices/device_shelf';
import { type EmulatedDevice, type Fault, mishaps } from '../../devices/emulated_device';
import { Button, Choice, Section, TextInput } from '../controls';

/** The Bluetooth devices in reach of the phones: each measures at a click what is typed beside it. */
export function DevicesSection({ shelf }: { shelf: DeviceShelf }) {
  const { devices } = useController(shelf);
  return (
    <Section title="Medical devices" isOpen>
      <ul className="flex max-h-120 flex-col overflow-y-auto divide-y divide-slate-200">
        {devices.map((device) => (
          <li key={device.remoteId} className="flex flex-col gap-1 py-2 first:pt-0 last:pb-0">
            <Measuring device={device} />
            <Connection device={device} />
          </li>
        ))}
      </ul>
    </Section>
  );
}

function Measuring({ device }: { device: EmulatedDevice }) {
  const { name, remoteId, reading, units } = device;
  const measure = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault();
    const typed = [...new FormData(event.currentTarget)].map(([quantity, value]) => [
      quantity,
      Number(value),
    ]);
    device.measure(Object.fromEntries(typed));
  };
  return (
    <form aria-label={`${name}, ${remoteId}`} className="flex items-center gap-1.5" onSubmit={measure}>
      <b className="min-w-0 grow truncate" title={remoteId}>
        {name}
      </b>
      {Object.entries(reading).map(([quantity, value]) => (
        <input
          key={quantity}
          name={quantity}
          aria-label={quantity}
          title={`${quantity}, ${units[quantity]}`}
          type="number"
          step="any"
          min={0}
          required
          defaultValue={value}
          className="w-14 rounded-lg border border-slate-300 px-1.5 py-1 text-right [&::-webkit-inner-spin-button]:appearance-none"
        />
      ))}
      <Button isSubmit>Measure</Button>
    </form>
  );
}

/** A fitness band sends thousands. */
const listedPackets = 200;

/** How the device is; behind it, what went over the air and what may go wrong there. */
function Connection({ device }: { device: EmulatedDevice }) {
  const { remark, rssi, delayMs, fault, packets, isOn, isConnected } = device;
  const state = isConnected ? 'Connected' : isOn ? 'Can be found' : 'Off';
  const setFault = (changes: Partial<Fault>) =>
    device.change({ fault: { packet: 1, mishap: 'loseLink', ...fault, ...changes } });
  const setNumber = (apply: (value: number) => void) => (text: string) => {
    if (Number.isFinite(Number(text))) apply(Number(text));
  };
  return (
    <details>
      <summary className={`select-none hover:text-sky-700 ${isOn ? 'text-sky-700' : 'text-slate-500'}`}>
        {[state, remark, fault && `packet ${fault.packet} ${mishaps[fault.mishap]}`]
          .filter(Boolean)
          .join(', ')}
      </summary>
      <div className="flex flex-col gap-1 py-1 pl-3">
        <Choice
          label="What happens to a packet"
          value={fault?.mishap ?? 'none'}
          options={{ none: 'it arrives', ...mishaps }}
          onChange={(mishap) => (mishap === 'none' ? device.change({ fault: null }) : setFault({ mishap }))}
        />
        {fault && (
          <TextInput
            label="To which packet"
            value={String(fault.packet)}
            onChange={setNumber((packet) => setFault({ packet }))}
          />
        )}
        <TextInput
          label="Delay of each packet, ms"
          value={String(delayMs)}
          onChange={setNumber((value) => device.change({ delayMs: value }))}
        />
        <TextInput
          label="Signal, dBm"
          value={String(rssi)}
          onChange={setNumber((value) => device.change({ rssi: value }))}
        />
        <ol className="list-decimal pl-6 font-mono text-xs">
          {packets.slice(0, listedPackets).map(({ kind, bytes }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a packet stays where it is.
            <li key={index}>
              {kind} {bytes.map((byte) => byte.toString(16).padStart(2, '0')).join(' ')}
            </li>
          ))}
        </ol>
        {packets.length > listedPackets && <p>and {packets.length - listedPackets} more</p>}
        {isOn ? (
          <Button onClick={() => device.switchOff()}>Switch off</Button>
        ) : (
          <Button onClick={() => device.switchOn()}>Switch on without measuring</Button>
        )}
      </div>
    </details>
  );
}

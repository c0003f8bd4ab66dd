/*
 * Edits the phone's surroundings: its network, radios, position, battery and push service. Nothing
 * is kept here; each control shows a value of the phone and sends its change straight back through
 * phone.change. Nested values, the position and the battery, are sent as whole copies with one
 * part replaced.
 */
import type { SimulatedPhone } from '../../phone/simulated_phone';
import { Choice, Section, Switch, TextInput } from '../controls';

/**
 * The keys are the values stored on the phone. 'none' is also what the quick action for no network
 * writes and what the status bar looks for.
 */
const networks = {
  wifi: 'Wi-Fi',
  mobile: 'Mobile data',
  ethernet: 'Cable',
  bluetooth: 'Bluetooth',
  vpn: 'VPN',
  other: 'Another kind',
  none: 'None',
};

export function SurroundingsSection({ phone }: { phone: SimulatedPhone }) {
  const { network, isBluetoothOn, isLocationOn, position, street, battery, isPushServiceInReach } =
    phone.surroundings;
  const place = `${position.latitude}, ${position.longitude}`;
  // Splits the text at its commas and takes the first two parts: "38.72, -9.14" gives 38.72 and
  // -9.14, as Number ignores the blank. Letters give NaN, and a text without a comma leaves the
  // longitude undefined; either way the phone keeps its old position.
  const setPlace = (text: string) => {
    const [latitude, longitude] = text.split(',').map(Number);
    if (Number.isFinite(latitude) && Number.isFinite(longitude)) {
      // The spread carries over whatever else the position holds besides the two coordinates.
      phone.change({ position: { ...position, latitude, longitude } });
    }
  };
  return (
    <Section title="Around the phone" isOpen>
      <Choice
        label="Network"
        value={network}
        options={networks}
        onChange={(value) => phone.change({ network: value })}
      />
      <Switch
        label="Bluetooth"
        isOn={isBluetoothOn}
        onChange={(isOn) => phone.change({ isBluetoothOn: isOn })}
      />
      <Switch
        label="Location"
        isOn={isLocationOn}
        onChange={(isOn) => phone.change({ isLocationOn: isOn })}
      />
      <TextInput label="Latitude, longitude" value={place} onChange={setPlace} />
      <TextInput
        label="Street at every place"
        value={street}
        placeholder="not known"
        onChange={(text) => phone.change({ street: text })}
      />
      <label className="flex min-h-7 items-center gap-3">
        <span className="grow text-slate-600">Battery, {battery.level} %</span>
        <input
          type="range"
          className="w-44 accent-sky-700"
          value={battery.level}
          onChange={({ target }) => phone.change({ battery: { ...battery, level: Number(target.value) } })}
        />
      </label>
      <Switch
        label="Charging"
        isOn={battery.isCharging}
        onChange={(isCharging) => phone.change({ battery: { ...battery, isCharging } })}
      />
      <Switch
        label="Push service in reach"
        isOn={isPushServiceInReach}
        onChange={(isOn) => phone.change({ isPushServiceInReach: isOn })}
      />
    </Section>
  );
}

/*
 * Covers the application with the switches that a person would find in the phone's settings. They
 * change the same surroundings as the desk's panel, so either place shows what the other did. The
 * last button calls phone.open to return to the application.
 */
import type { SimulatedPhone } from '../phone/simulated_phone';
import { Button, Switch } from './controls';
import { PermissionChoices } from './panel/permissions.section';

/** The phone's own settings, where the application sends people who have to change something there. */
export function PhoneSettings({ phone }: { phone: SimulatedPhone }) {
  const { isBluetoothOn, isLocationOn } = phone.surroundings;
  return (
    <div className="absolute inset-0 flex flex-col gap-3 overflow-y-auto bg-slate-50 p-5 text-[13px]">
      <h2 className="text-lg">Settings</h2>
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
      <h3 className="mt-2 font-semibold">Kelvora may use</h3>
      <PermissionChoices phone={phone} />
      <Button onClick={() => phone.open()}>Back to the application</Button>
    </div>
  );
}

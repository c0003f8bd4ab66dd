/*
 * Shows what the phone lets the application do and how its fingerprint sensor behaves. Three
 * tables hold the wording, and their keys are the values that the phone stores. The rows for the
 * permissions are a component of their own because the phone's settings screen shows them too;
 * both places call setPermission on the same phone and so agree.
 */
import type { Permission } from '@/platform/permissions/permissions';
import type { SimulatedPhone } from '../../phone/simulated_phone';
import type { BiometricAnswer } from '../../phone/surroundings';
import { Button, Buttons, Choice, Section, Switch } from '../controls';

/**
 * The keys are the statuses passed to setPermission; setAll takes the type of its parameter from
 * them.
 */
const settings = {
  granted: 'Allowed',
  ask: 'Not asked yet',
  denied: 'Refused once',
  permanentlyDenied: 'Refused for good',
};

const answers: Record<BiometricAnswer, string> = {
  ask: 'Ask on the phone',
  recognise: 'Recognise',
  refuse: 'Refuse',
};

/**
 * The order here is the order of the rows. Because of the Record type, the compiler demands a name
 * for each Permission.
 */
const names: Record<Permission, string> = {
  bluetooth: 'Nearby devices',
  location: 'Location',
  locationAlways: 'Location, always',
  ignoreBatteryOptimizations: 'Unlimited battery use',
  camera: 'Camera',
  microphone: 'Microphone',
  notifications: 'Notifications',
  storage: 'Photos and files',
};

/**
 * The cast holds because the table above must name each permission and may name nothing else.
 */
const permissions = Object.keys(names) as Permission[];

/**
 * Gives a bare list without an element around it, so that the rows take the spacing of whatever
 * section they stand in.
 */
export const PermissionChoices = ({ phone }: { phone: SimulatedPhone }) =>
  permissions.map((permission) => (
    <Choice
      key={permission}
      label={names[permission]}
      value={phone.surroundings.permissions[permission]}
      options={settings}
      onChange={(status) => phone.setPermission(permission, status)}
    />
  ));

export function PermissionsSection({ phone }: { phone: SimulatedPhone }) {
  // Each change below spreads this object, so the field that is set travels together with the
  // other biometric settings.
  const { biometrics } = phone.surroundings;
  const setAll = (status: keyof typeof settings) => {
    // The phone is told once for each permission, eight calls in all, not once for the whole set.
    for (const permission of permissions) phone.setPermission(permission, status);
  };
  return (
    <Section title="Permissions and biometrics">
      <Buttons>
        <Button onClick={() => setAll('granted')}>Allow all</Button>
        <Button onClick={() => setAll('ask')}>As on a new phone</Button>
      </Buttons>
      <PermissionChoices phone={phone} />
      <hr className="border-slate-200" />
      <Switch
        label="Fingerprint set up"
        isOn={biometrics.kinds.length > 0}
        onChange={(isOn) =>
          phone.change({ biometrics: { ...biometrics, kinds: isOn ? ['strong', 'weak'] : [] } })
        }
      />
      <Switch
        label="Screen lock set up"
        isOn={biometrics.hasScreenLock}
        onChange={(hasScreenLock) => phone.change({ biometrics: { ...biometrics, hasScreenLock } })}
      />
      <Choice
        label="When a finger touches the sensor"
        value={biometrics.answer}
        options={answers}
        onChange={(answer) => phone.change({ biometrics: { ...biometrics, answer } })}
      />
    </Section>
  );
}

import type { SimulatedPhone } from '../phone/simulated_phone';
import { Button } from './controls';
import { PermissionChoices } from './panel/permissions.section';

/** The phone's own settings of the application, where it sends people who have refused for good. */
export function PhoneSettings({ phone }: { phone: SimulatedPhone }) {
  return (
    <div className="absolute inset-0 flex flex-col gap-3 bg-slate-50 p-5 text-[13px]">
      <h2 className="text-lg">Kelvora: permissions</h2>
      <PermissionChoices phone={phone} />
      <Button onClick={() => phone.open()}>Back to the application</Button>
    </div>
  );
}

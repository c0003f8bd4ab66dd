/*
 * Lays out the controls for one phone: a row of quick actions, then two columns of sections that
 * fold into one where the window is narrow. It keeps no state; the phone, the desk's server and
 * its device shelf are handed down, and the sections call methods on them directly. What a section
 * changes comes back to the screen through the controllers that the components follow, not through
 * callbacks to this component.
 */
import { useController } from '@/core/domain/use_controller';
import { type ScreenSize, screenSizes } from '../../phone/screen_sizes';
import type { SimulatedPhone } from '../../phone/simulated_phone';
import { Button, Buttons } from '../controls';
import type { Desk } from '../desk';
import { Icon } from '../icon';
import { BuildSection } from './build.section';
import { CameraSection } from './camera/camera.section';
import { DevicesSection } from './devices.section';
import { HealthSection } from './health.section';
import { OpeningsSection } from './openings.section';
import { PeopleSection } from './people.section';
import { PermissionsSection } from './permissions.section';
import { PushSection } from './push.section';
import { ReportsSection } from './reports.section';
import { ServerSection } from './server.section';
import { SurroundingsSection } from './surroundings.section';
import { WhereaboutsSection } from './whereabouts.section';

/** What a phone's surroundings do, for the selected phone; what is done most often stands on top. */
export function Panel({ desk, phone }: { desk: Desk; phone: SimulatedPhone }) {
  // The result is not needed, as the phone is already at hand. Sections such as
  // PermissionsSection, SurroundingsSection and ReportsSection read the phone's fields without a
  // hook of their own, so they depend on this call above them to show its present state.
  useController(phone);
  return (
    <>
      <QuickActions phone={phone} />
      <div className="grid grid-cols-[repeat(auto-fit,minmax(380px,1fr))] items-start gap-3">
        <div className="flex flex-col gap-3">
          <PeopleSection desk={desk} phone={phone} />
          <DevicesSection shelf={desk.devices} />
          <HealthSection phone={phone} />
          <PushSection phone={phone} />
          <OpeningsSection desk={desk} phone={phone} />
        </div>
        <div className="flex flex-col gap-3">
          <ServerSection server={desk.server} />
          <WhereaboutsSection server={desk.server} />
          <SurroundingsSection phone={phone} />
          <CameraSection phone={phone} />
          <PermissionsSection phone={phone} />
          <BuildSection phone={phone} />
          <ReportsSection phone={phone} />
        </div>
      </div>
    </>
  );
}

/**
 * Also has no hook of its own: the pressed look of the buttons and the chosen size are read from
 * the phone at each drawing of Panel.
 */
function QuickActions({ phone }: { phone: SimulatedPhone }) {
  // The network button is a switch over a single field. Pressing it on writes 'none', pressing it
  // off writes 'wifi', so a phone that was on 'mobile' before comes back on Wi-Fi.
  const isOffline = phone.surroundings.network === 'none';
  // Object.entries gives its keys as plain strings, and the cast brings their type back. Each
  // option's value is one of these keys, which is what allows the select to pass its value to
  // setSize as a ScreenSize.
  const sizes = Object.entries(screenSizes) as [ScreenSize, { label: string }][];
  return (
    <Buttons>
      <Button title="Ends the application and starts it again" onClick={() => phone.restart()}>
        <Icon name="power" /> Restart
      </Button>
      <Button title="Switches the phone off and on again" onClick={() => phone.reboot()}>
        <Icon name="smartphone" /> Reboot
      </Button>
      <Button title="Deletes all data and starts as on the first day" onClick={() => phone.deleteAllData()}>
        <Icon name="sparkles" /> Start afresh
      </Button>
      <Button isOn={isOffline} onClick={() => phone.change({ network: isOffline ? 'wifi' : 'none' })}>
        <Icon name="wifi-off" /> No network
      </Button>
      <Button title="As if swiped off the list of open applications" onClick={() => phone.close()}>
        Close
      </Button>
      <Button
        isOn={phone.isTurned}
        title="The screen turns unless the application has locked it"
        onClick={() => phone.turn()}
      >
        <Icon name="rotate-cw-square" /> Turn
      </Button>
      <select
        aria-label="Size of the screen"
        className="rounded-lg border border-slate-300 bg-white px-2 py-1"
        value={phone.size}
        onChange={({ target }) => phone.setSize(target.value as ScreenSize)}
      >
        {sizes.map(([size, { label }]) => (
          <option key={size} value={size}>
            {label}
          </option>
        ))}
      </select>
    </Buttons>
  );
}

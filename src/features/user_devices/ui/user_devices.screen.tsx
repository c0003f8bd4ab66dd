import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { sessionManager } from '@/core/session/session_manager';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { PullToRefresh } from '@/core/ui/pull_to_refresh';
import * as Utils from '@/utils/utils';
import { UserDevicesController } from '../domain/user_devices.controller';
import { DeviceCardWidget } from './device_card.widget';

export const page = (): Page => ({
  Screen: UserDevicesScreen,
  controller: new UserDevicesController(),
});

/** A screen of its own, or a part of the patient's record that a carer has opened. */
function UserDevicesScreen() {
  const texts = useLocalizations();
  if (sessionManager.selectedPatient) return <UserDevices />;
  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget title={texts.text('devicesScreen.title')} leading={<BackButtonAppBarWidget />} />
      <div className="min-h-0 grow">
        <UserDevices />
      </div>
    </main>
  );
}

function UserDevices() {
  const texts = useLocalizations();
  const controller = useRouteController(UserDevicesController);
  const { viewState, devices } = controller;
  const load = () => void controller.getMeasurementDevices().catch(Utils.logFailure);
  if (viewState === ViewState.busy) return <LoadingIndicator />;
  if (viewState === ViewState.error) return <LoadingFailure onRetry={load} />;

  const [heading, none] = sessionManager.selectedPatient
    ? (['patientAssociatedDevices', 'noDevicesPatient'] as const)
    : (['associatedDevices', 'noDevices'] as const);
  return (
    <PullToRefresh onRefresh={load}>
      <h2 className="text-balance px-20 py-16 text-center font-semibold text-16">
        {texts.text(`devicesScreen.${heading}`)}
      </h2>
      {devices.length === 0 ? (
        <p className="px-20 py-32 text-center">{texts.text(`devicesScreen.${none}`)}</p>
      ) : (
        <ul className="px-20">
          {devices.map((device) => (
            <DeviceCardWidget key={device.idDevice} device={device} />
          ))}
        </ul>
      )}
    </PullToRefresh>
  );
}

import { useEffect, useState } from 'react';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRouteController } from '@/core/navigation/route_context';
import { AppImage } from '@/core/ui/app_image';
import { LabelizedToggleWidget } from '@/core/ui/labelized_toggle.widget';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { MessageType } from '@/core/ui/message_type';
import { RoundButton } from '@/core/ui/round_button';
import { useOutcomeMessage } from '@/core/ui/use_outcome_message';
import { WarningVersionDialogWidget } from '@/features/health_connect/ui/warning_version.dialog';
import { measuringPrompts } from '@/features/measurements/ui/measuring_prompts';
import { WearOsSyncController } from '@/features/wear_os/domain/wear_os_sync.controller';
import { WearOsErrorDialog } from '@/features/wear_os/ui/wear_os_error.dialog';
import * as Utils from '@/utils/utils';
import { SettingsController } from '../domain/settings.controller';

/** Where else the person's measurements come from, and the watch that can do without the phone. */
export function SettingsSyncWithWidget() {
  const texts = useLocalizations();
  const controller = useRouteController(SettingsController);
  const tell = useOutcomeMessage();
  const { healthStores } = controller;
  const { available } = healthStores;
  if (!available) return <LoadingIndicator />;

  /** The use of the data is explained before the phone asks. */
  async function toggle(store: 'googleFit' | 'healthConnect', isOn: boolean, value: boolean) {
    if (value && !isOn) {
      const mayHoldOthers = await healthStores.mayHoldOthers(store);
      if (!(await measuringPrompts.explainHealthStore(store, mayHoldOthers))) return;
    }
    const problem = await (store === 'googleFit'
      ? healthStores.setUseGoogleFit(value)
      : healthStores.setUseHealthConnect(value));
    if (problem) await tell(texts.text(`settingsScreen.${problem}`), MessageType.alert);
  }

  const { googleFitSync, healthConnectSync } = healthStores.healthPreferences;
  const isPhoneTooOld = available.healthConnect === 'needsNewerPhone';
  return (
    <>
      {available.googleFit && (
        <LabelizedToggleWidget
          label={texts.text('settingsScreen.googleFit')}
          subtitle={texts.text('privacy.googleFit.connect')}
          imageAsset="assets/images/google-fit.png"
          value={googleFitSync}
          isBusy={controller.isLoading}
          disabled={false}
          onChanged={(value) => void toggle('googleFit', googleFitSync, value).catch(Utils.logFailure)}
        />
      )}
      {available.healthConnect && (
        <LabelizedToggleWidget
          label={texts.text('settingsScreen.healthConnect')}
          imageAsset="assets/images/health-connect.png"
          value={healthConnectSync}
          isBusy={controller.isLoading}
          disabled={isPhoneTooOld}
          trailing={
            <RoundButton
              asset="assets/images/information.svg"
              label={texts.text('settingsScreen.whyNot')}
              onTap={() => void rootNavigator.showDialog(() => <WarningVersionDialogWidget />)}
            />
          }
          onChanged={(value) =>
            void toggle('healthConnect', healthConnectSync, value).catch(Utils.logFailure)
          }
        />
      )}
      {!available.googleFit && !available.healthConnect && (
        <p className="py-16">{texts.text('settingsScreen.noHealthStore')}</p>
      )}
      <WatchRow />
    </>
  );
}

/** Hands the session to the watch. */
function WatchRow() {
  const texts = useLocalizations();
  const [watch] = useState(() => new WearOsSyncController());
  const { isSyncing, result } = useController(watch);

  // Told once, and only to whoever is still here.
  useEffect(() => {
    const { errorType } = watch;
    if (result === null || watch.result === null) return;
    watch.resetError();
    if (errorType) void rootNavigator.showDialog(() => <WearOsErrorDialog type={errorType} />);
    else void Utils.showMessageDialog(texts.text('settingsScreen.synchronizeSucceed'), MessageType.success);
  }, [watch, result, texts]);

  return (
    <div className="flex min-h-56 items-center gap-12">
      <AppImage asset="assets/images/wear-os.png" className="size-21 text-main-blue" />
      <span className="min-w-0 grow font-semibold text-16">
        {texts.text('settingsScreen.synchronizeWearOs')}
      </span>
      {isSyncing ? (
        <LoadingIndicator size={20} className="size-48" />
      ) : (
        <RoundButton
          asset="assets/images/icon-play.svg"
          label={texts.text('settingsScreen.startSynchronizing')}
          onTap={() => void watch.synchronizeWearOS().catch(Utils.logFailure)}
        />
      )}
    </div>
  );
}

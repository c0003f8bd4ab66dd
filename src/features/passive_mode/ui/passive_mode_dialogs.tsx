import { ConfigHolder } from '@/core/configuration/config_holder';
import { Customizations } from '@/core/customizations/customizations';
import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { useRoute } from '@/core/navigation/route_context';
import { sessionManager } from '@/core/session/session_manager';
import { AlertAction, AlertCard } from '@/core/ui/alert_card';
import { platform } from '@/platform/platform';
import { isSupportedProfile } from '@/utils/supported_profiles';

const isAlsoCarer = () =>
  Object.keys(sessionManager.userProfile?.profileInstitution ?? {}).some(
    (code) => isSupportedProfile(code) && !['USR', 'INS'].includes(code),
  );

/** Before passive mode starts: says what it does and what it needs. Closes with true to go on. */
export function PassiveModeWarningDialog() {
  const texts = useLocalizations();
  const route = useRoute();
  const bluetooth = ConfigHolder.areDevicesFoundByLocation ? 'bluetoothV9' : 'bluetoothV12';
  const description = platform.backgroundService.outlivesApplication ? 'description' : 'descriptionWhileOpen';
  const needs = [bluetooth, 'battery', 'location'] as const;
  const limits = [
    Customizations.showPatientGeolocation && 'atNight',
    isAlsoCarer() && 'asPatientOnly',
  ] as const;
  return (
    <AlertCard
      title={texts.text('settingsScreen.passiveMode.title')}
      message={
        <>
          <p>{texts.text(`settingsScreen.passiveMode.${description}`)}</p>
          <ul className="list-disc pt-8 pl-20">
            {needs.map((need) => (
              <li key={need}>{texts.text(`settingsScreen.passiveMode.${need}`)}</li>
            ))}
          </ul>
          {limits.map(
            (limit) =>
              limit && (
                <p key={limit} className="pt-8">
                  {texts.text(`settingsScreen.passiveMode.${limit}`)}
                </p>
              ),
          )}
        </>
      }
    >
      <AlertAction label="core.cancel" onTap={() => route.close(false)} />
      <AlertAction label="core.go" onTap={() => route.close(true)} />
    </AlertCard>
  );
}

/** For somebody whose devices are not read in the background on this phone. Closes with true to have that again. */
export function PassiveModeResumeDialog() {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <AlertCard
      title={texts.text('settingsScreen.passiveMode.title')}
      message={texts.text('settingsScreen.passiveMode.resume')}
    >
      <AlertAction label="core.no" onTap={() => route.close(false)} />
      <AlertAction label="core.yes" onTap={() => route.close(true)} />
    </AlertCard>
  );
}

interface PassiveModeErrorDialogProps {
  descriptionKey: TextKey;
  onOpenSettings: () => unknown;
}

/** Something that passive mode needs is missing. */
export function PassiveModeErrorDialog({ descriptionKey, onOpenSettings }: PassiveModeErrorDialogProps) {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <AlertCard
      title={texts.text('settingsScreen.permissionDenied')}
      message={
        <>
          <p>{texts.text(descriptionKey)}</p>
          <p className="pt-8">{texts.text('settingsScreen.permissionDeniedAdvice')}</p>
        </>
      }
    >
      <AlertAction label="core.cancel" onTap={() => route.close()} />
      <AlertAction
        label="core.openSettings"
        onTap={() => {
          onOpenSettings();
          route.close();
        }}
      />
    </AlertCard>
  );
}

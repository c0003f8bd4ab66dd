import { appLocalizations } from '@/core/localization/app_localizations';
import { rootNavigator } from '@/core/navigation/navigator';
import type { PassiveModeProblem } from '@/core/passive/passive_mode_helper';
import { MessageType } from '@/core/ui/message_type';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import {
  PassiveModeErrorDialog,
  PassiveModeResumeDialog,
  PassiveModeWarningDialog,
} from './passive_mode_dialogs';

/** Answers undefined when the person went back. */
const ask = (dialog: () => React.ReactNode) =>
  rootNavigator.showDialog<boolean>(dialog, { isDismissible: false });

export const askToResume = () => ask(() => <PassiveModeResumeDialog />);
export const explainPassiveMode = () => ask(() => <PassiveModeWarningDialog />);

/** Says what is in the way. `onOpenSettings` learns that the person goes to the phone's settings to mend it. */
export async function tellProblem(problem: PassiveModeProblem, onOpenSettings = () => {}) {
  if (problem === 'notStarted') {
    const message = appLocalizations.text('settingsScreen.passiveMode.notStarted');
    await Utils.showMessageDialog(message, MessageType.alert);
    return;
  }
  const openSettings = async () => {
    onOpenSettings();
    if (await platform.permissions.openSettings()) return;
    const message = appLocalizations.text('measurementScreen.openSettingsYourself');
    await Utils.showMessageDialog(message, MessageType.alert);
  };
  await rootNavigator.showDialog(
    () => (
      <PassiveModeErrorDialog
        descriptionKey={`settingsScreen.${problem}Description`}
        onOpenSettings={() => void openSettings().catch(Utils.logFailure)}
      />
    ),
    { isDismissible: false },
  );
}

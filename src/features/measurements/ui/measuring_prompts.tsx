import type { TextKey } from '@/core/localization/text_key';
import { rootNavigator } from '@/core/navigation/navigator';
import { MessageType } from '@/core/ui/message_type';
import { PermissionsDialogWidget } from '@/core/ui/permissions.dialog';
import * as Utils from '@/utils/utils';
import type { MeasuringPrompts } from '../domain/measuring_prompts';

type Explanation = 'scanBluetoothV9' | 'scanBluetoothV12' | 'googleFit' | 'healthConnect';

async function explain(subject: Explanation, noteKey?: TextKey): Promise<boolean> {
  const answer = await rootNavigator.showDialog<boolean>(() => (
    <PermissionsDialogWidget
      titleKey={`privacy.${subject}.title`}
      messageKey={`privacy.${subject}.reason`}
      noteKey={noteKey}
    />
  ));
  return answer === true;
}

/** Over whatever screen the person is on. */
export const measuringPrompts: MeasuringPrompts = {
  alert(message) {
    Utils.showMessageDialog(message, MessageType.alert).catch(Utils.logFailure);
  },
  explainPermissions: (isLocationNeeded) =>
    explain(isLocationNeeded ? 'scanBluetoothV9' : 'scanBluetoothV12'),
  explainHealthStore: (store, mayHoldOthers) =>
    explain(store, mayHoldOthers ? 'privacy.mayHoldOthers' : undefined),
};

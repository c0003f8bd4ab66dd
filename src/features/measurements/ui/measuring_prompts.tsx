import { rootNavigator } from '@/core/navigation/navigator';
import { MessageType } from '@/core/ui/message_type';
import { PermissionsDialogWidget } from '@/core/ui/permissions.dialog';
import * as Utils from '@/utils/utils';
import type { MeasuringPrompts } from '../domain/measuring_prompts';

/** Over whatever screen the person is on. */
export const measuringPrompts: MeasuringPrompts = {
  alert(message) {
    Utils.showMessageDialog(message, MessageType.alert).catch(Utils.logFailure);
  },
  async explainPermissions(isLocationNeeded) {
    const texts = isLocationNeeded ? 'privacy.scanBluetoothV9' : 'privacy.scanBluetoothV12';
    const answer = await rootNavigator.showDialog<boolean>(() => (
      <PermissionsDialogWidget titleKey={`${texts}.title`} messageKey={`${texts}.reason`} />
    ));
    return answer === true;
  },
};

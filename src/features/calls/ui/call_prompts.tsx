import { appLocalizations } from '@/core/localization/app_localizations';
import { rootNavigator } from '@/core/navigation/navigator';
import { MessageType } from '@/core/ui/message_type';
import { PermissionsDialogWidget } from '@/core/ui/permissions.dialog';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import type { CallPrompts } from '../domain/call_prompts';

const needed = ['camera', 'microphone'] as const;

/** Over whatever screen the person is on. */
export const callPrompts: CallPrompts = {
  async getVideoCallPermission() {
    const statuses = await Promise.all(needed.map((each) => platform.permissions.check(each)));
    // Whoever has refused for good is not asked again: the phone wouldn't. The call then shows what is possible.
    if (!statuses.includes('denied')) return true;
    const isWanted = await rootNavigator.showDialog<boolean>(() => (
      <PermissionsDialogWidget titleKey="privacy.videocall.title" messageKey="privacy.videocall.reason" />
    ));
    if (!isWanted) return false;
    for (const permission of needed) {
      if ((await platform.permissions.request(permission)) !== 'granted') return false;
    }
    return true;
  },

  reportFailure() {
    const message = appLocalizations.text('homeScreen.genericErrorMsg');
    Utils.showMessageDialog(message, MessageType.error).catch(Utils.logFailure);
  },

  askForAppointmentEnd(task) {
    const ask = async () => {
      const { askForAppointmentEnd } = await import('@/features/tasks/ui/end_appointment.dialog');
      const { callForAppointment } = await import('./place_call');
      await askForAppointmentEnd(task, () => void callForAppointment(task).catch(Utils.logFailure));
    };
    ask().catch(Utils.logFailure);
  },
};

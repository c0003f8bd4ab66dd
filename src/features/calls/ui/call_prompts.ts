import { appLocalizations } from '@/core/localization/app_localizations';
import { MessageType } from '@/core/ui/message_type';
import * as Utils from '@/utils/utils';
import type { CallPrompts } from '../domain/call_prompts';
import { callForAppointment } from './place_call';
import { getVideoCallPermission } from './video_call_permission';

/** Over whatever screen the person is on. */
export const callPrompts: CallPrompts = {
  getVideoCallPermission,

  reportFailure() {
    const message = appLocalizations.text('homeScreen.genericErrorMsg');
    Utils.showMessageDialog(message, MessageType.error).catch(Utils.logFailure);
  },

  askForAppointmentEnd(task) {
    const ask = async () => {
      const { askForAppointmentEnd } = await import('@/features/tasks/ui/end_appointment.dialog');
      await askForAppointmentEnd(task, () => void callForAppointment(task).catch(Utils.logFailure));
    };
    ask().catch(Utils.logFailure);
  },
};

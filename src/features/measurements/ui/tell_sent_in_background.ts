import { appLocalizations } from '@/core/localization/app_localizations';
import { MessageType } from '@/core/ui/message_type';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import type { AddMeasurementController } from '../domain/add_measurement.controller';

/**
 * Until it is ended: whoever measures in passive mode learns here, too, that the reading has arrived. On the screens above,
 * such as an ECG that waits to be sent, it would pass for what they show: there, only the phone's notification tells it.
 */
export function tellSentInBackground(
  controller: AddMeasurementController,
  isInFront: () => boolean,
): () => void {
  return platform.backgroundService.readingsSent.listen((sent) => {
    // Nobody waits for what a band has noted.
    const isAwaited = sent.some(({ isRecorded }) => !isRecorded);
    if (!controller.passiveMode || !isAwaited || !isInFront()) return;
    const message = appLocalizations.text('notifications.passiveMode.measurementSent');
    Utils.showMessageDialog(message, MessageType.success).catch(Utils.logFailure);
  });
}

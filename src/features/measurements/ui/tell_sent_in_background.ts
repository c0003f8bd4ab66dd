import { appLocalizations } from '@/core/localization/app_localizations';
import { rootNavigator } from '@/core/navigation/navigator';
import { MessageType } from '@/core/ui/message_type';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import type { AddMeasurementController } from '../domain/add_measurement.controller';

/**
 * Until it is ended: whoever measures in passive mode learns here, too, that the reading has arrived. While they type
 * something, only the phone's notification tells it.
 */
export function tellSentInBackground(controller: AddMeasurementController): () => void {
  return platform.backgroundService.readingsSent.listen(() => {
    if (!controller.passiveMode || rootNavigator.hasDialog) return;
    const message = appLocalizations.text('notifications.passiveMode.measurementSent');
    Utils.showMessageDialog(message, MessageType.success).catch(Utils.logFailure);
  });
}

import { appLocalizations } from '@/core/localization/app_localizations';
import type { TextKey } from '@/core/localization/text_key';
import { MessageType } from '@/core/ui/message_type';
import * as Utils from '@/utils/utils';

/** Says, over whatever screen the person is on by then, that a task stands as it did. */
export async function reportOutcome(isRecorded: boolean, failure: TextKey = 'homeScreen.genericErrorMsg') {
  if (!isRecorded) await Utils.showMessageDialog(appLocalizations.text(failure), MessageType.error);
}

import { appLocalizations } from '@/core/localization/app_localizations';
import type { TextKey } from '@/core/localization/text_key';
import { announce } from '@/core/ui/announcer';
import { MessageType } from '@/core/ui/message_type';
import type { TaskModel } from '@/models/task.model';
import { TaskConstants } from '@/resources/task_constants';
import * as Utils from '@/utils/utils';

interface Outcome {
  done: boolean;
  /** Otherwise the task stands as it did. */
  isRecorded: boolean;
  failure?: TextKey;
}

/** Says what has become of a task, over whatever screen the person is on by then. Success shows by itself. */
export async function reportOutcome(task: TaskModel, { done, isRecorded, failure }: Outcome) {
  if (!isRecorded) {
    const message = appLocalizations.text(failure ?? 'homeScreen.genericErrorMsg');
    return Utils.showMessageDialog(message, MessageType.error);
  }
  const outcome = appLocalizations.text(done ? 'tasksTab.done' : 'tasksTab.rejected');
  announce(`${TaskConstants.getSubject(task, appLocalizations)}: ${outcome}`);
}

import { getIt } from '@/core/injection/get_it';
import { appLocalizations } from '@/core/localization/app_localizations';
import { rootNavigator } from '@/core/navigation/navigator';
import { offlineManager } from '@/core/offline/offline_manager';
import { TextDialog } from '@/core/ui/text.dialog';
import * as Utils from '@/utils/utils';
import { TaskController } from '../domain/task.controller';

/** Until it is ended: says so when the server has refused what was done without a network, and shows what is open. */
export function tellRefusals(): () => void {
  const { hasRefusal } = offlineManager;
  let isUnread = false;
  const tell = async () => {
    if (!hasRefusal.value) return;
    hasRefusal.add(false);
    getIt(TaskController).getTasks().catch(Utils.logFailure);
    // It says the same of every task: two of them would look like one that can't be closed.
    if (isUnread) return;
    isUnread = true;
    // It stays until it is read: somebody may be about to take a medicine twice.
    await rootNavigator.showDialog(() => (
      <TextDialog
        title={appLocalizations.text('tasksTab.notRecorded')}
        text={appLocalizations.text('tasksTab.notRecordedDetails')}
      />
    ));
    isUnread = false;
  };
  void tell();
  return hasRefusal.listen(() => void tell());
}

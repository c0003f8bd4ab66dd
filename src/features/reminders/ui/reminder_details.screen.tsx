import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute, useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { getAlertLabel } from '@/features/tasks/domain/due_time';
import { isManagedByUser } from '@/features/tasks/domain/task_rights';
import { ConfirmDeletionDialog } from '@/features/tasks/ui/confirm_deletion.dialog';
import { DetailsLayout, Divider, DueLine, DurationLine, IconLine } from '@/features/tasks/ui/details_layout';
import type { ReminderModel } from '@/models/reminder.model';
import { ReminderDetailsController } from '../domain/reminder_details.controller';

export const page = ({ reminderDetailsKey }: { reminderDetailsKey: ReminderModel }): Page => ({
  Screen: ReminderDetailsScreen,
  controller: new ReminderDetailsController(reminderDetailsKey),
});

/** One reminder in full. Whoever may change it can move or delete it from here. */
function ReminderDetailsScreen() {
  const texts = useLocalizations();
  const route = useRoute();
  const { reminder, deleteReminder } = useRouteController(ReminderDetailsController);
  const { taskInformation, taskCreatorInformation, executed } = reminder;
  const { begin, end, title, description, dataContent } = taskInformation;
  const isManaged = isManagedByUser(taskCreatorInformation.username);
  const alert = getAlertLabel(dataContent, texts);

  const edit = () => rootNavigator.replaceNamed('/edit_reminder_screen', { reminderToEditKey: reminder });
  const confirmDeletion = () =>
    rootNavigator.showDialog(() => (
      <ConfirmDeletionDialog
        prefix="deleteReminderDialog"
        remove={deleteReminder}
        onRemoved={() => route.close()}
      />
    ));

  return (
    <DetailsLayout
      color="bg-readable-reminder-orange"
      icon="assets/images/tasks.svg"
      label={texts.text('summaryTab.reminder')}
      onEdit={isManaged ? edit : undefined}
      onDelete={isManaged ? confirmDeletion : undefined}
    >
      <DueLine begin={begin} end={end} executed={executed} />
      <h2 className="font-semibold text-20">{title}</h2>
      {description && <p>{description}</p>}
      <DurationLine begin={begin} end={end} />
      <Divider />
      <IconLine icon="assets/images/reload.svg">{texts.text('taskDetailsScreen.singleTask')}</IconLine>
      {alert && (
        <IconLine icon="assets/images/notifications.svg">
          {`${texts.text('taskDetailsScreen.remindMe')}: ${alert}`}
        </IconLine>
      )}
      {taskCreatorInformation.name && (
        <p>{`${texts.text('taskDetailsScreen.createdBy')} ${taskCreatorInformation.name}`}</p>
      )}
    </DetailsLayout>
  );
}

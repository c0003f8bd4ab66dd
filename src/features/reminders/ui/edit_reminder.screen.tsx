import { useLocalizations } from '@/core/domain/use_controller';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { ScheduleForm } from '@/features/tasks/ui/planning/schedule_form';
import type { ReminderModel } from '@/models/reminder.model';
import { EditReminderController } from '../domain/edit_reminder.controller';
import { ReminderDates } from './reminder_dates';

export const page = ({ reminderToEditKey }: { reminderToEditKey: ReminderModel }): Page => ({
  Screen: EditReminderScreen,
  controller: new EditReminderController(reminderToEditKey),
});

/** Moves a reminder to another time. */
function EditReminderScreen() {
  const texts = useLocalizations();
  const controller = useRouteController(EditReminderController);
  return (
    <ScheduleForm
      title={texts.text('editReminderScreen.title')}
      isValid={!controller.hasDateError}
      save={() => controller.editReminder()}
      messages={{
        success: texts.text('editReminderScreen.successMsg'),
        error: texts.text('editReminderScreen.errorMsg'),
      }}
    >
      <ReminderDates controller={controller} />
    </ScheduleForm>
  );
}

import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRouteController } from '@/core/navigation/route_context';
import { DateError } from '@/features/tasks/ui/planning/date_error';
import { DateRow } from '@/features/tasks/ui/planning/date_row';
import { ScheduleForm } from '@/features/tasks/ui/planning/schedule_form';
import { EditReminderController } from '../domain/edit_reminder.controller';

/** Moves a reminder to another time. */
export function EditReminderScreen() {
  const texts = useLocalizations();
  const controller = useRouteController(EditReminderController);
  const { start, end, hasDateError, viewState } = controller;
  return (
    <ScheduleForm
      title={texts.text('editReminderScreen.title')}
      isValid={!hasDateError}
      isBusy={viewState === ViewState.busy}
      save={() => controller.editReminder()}
      messages={{
        success: texts.text('editReminderScreen.successMsg'),
        error: texts.text('editReminderScreen.errorMsg'),
      }}
    >
      <DateRow
        label="from"
        kind="dayAndTime"
        date={start}
        hasError={hasDateError}
        onSelected={(date) => controller.setStart(date)}
      />
      <DateRow
        label="until"
        kind="dayAndTime"
        date={end}
        hasError={hasDateError}
        onSelected={(date) => controller.setEnd(date)}
      />
      {hasDateError && <DateError />}
    </ScheduleForm>
  );
}

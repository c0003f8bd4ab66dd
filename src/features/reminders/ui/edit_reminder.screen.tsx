import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRouteController } from '@/core/navigation/route_context';
import { EditReminderController } from '../domain/edit_reminder.controller';
import { DateTimeRow } from './date_time_row';
import { ReminderForm } from './reminder_form';

/** Moves a reminder to another time. */
export function EditReminderScreen() {
  const texts = useLocalizations();
  const controller = useRouteController(EditReminderController);
  const { start, end, hasDateError, viewState } = controller;
  return (
    <ReminderForm
      title={texts.text('editReminderScreen.title')}
      rows={
        <>
          <DateTimeRow
            label="from"
            date={start}
            hasError={hasDateError}
            onSelected={(date) => controller.setStart(date)}
          />
          <DateTimeRow
            label="until"
            date={end}
            hasError={hasDateError}
            onSelected={(date) => controller.setEnd(date)}
          />
        </>
      }
      hasDateError={hasDateError}
      isValid={!hasDateError}
      isBusy={viewState === ViewState.busy}
      save={() => controller.editReminder()}
      messages={{
        success: texts.text('editReminderScreen.successMsg'),
        error: texts.text('editReminderScreen.errorMsg'),
      }}
    />
  );
}

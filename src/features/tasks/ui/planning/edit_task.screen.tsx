import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRouteController } from '@/core/navigation/route_context';
import { EditTaskController } from '../../domain/planning/edit_task.controller';
import { ScheduleFields } from './schedule_fields';
import { ScheduleForm } from './schedule_form';

/** Gives a task another time. */
export function EditTaskScreen() {
  const texts = useLocalizations();
  const controller = useRouteController(EditTaskController);
  return (
    <ScheduleForm
      title={texts.text('editTaskScreen.title')}
      isValid={controller.canSendTask}
      isBusy={controller.viewState === ViewState.busy}
      save={() => controller.editTask()}
      messages={{
        success: texts.text('editTaskScreen.successMsg'),
        error: texts.text('editTaskScreen.errorMsg'),
      }}
    >
      <ScheduleFields schedule={controller.schedule} hasTimeRows canRepeat={!controller.editsOneOccurrence} />
    </ScheduleForm>
  );
}

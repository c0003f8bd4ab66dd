import { useLocalizations } from '@/core/domain/use_controller';
import { getIfMade } from '@/core/injection/get_it';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { PatientController } from '@/features/patients/domain/patient.controller';
import type { TaskModel } from '@/models/task.model';
import { patientOf } from '../../domain/occurrence';
import { EditTaskController } from '../../domain/planning/edit_task.controller';
import { ScheduleFields } from './schedule_fields';
import { ScheduleForm } from './schedule_form';

interface PageArguments {
  taskToEditKey: TaskModel;
  editAllOccurrencesKey?: boolean;
}

export const page = ({ taskToEditKey, editAllOccurrencesKey }: PageArguments): Page => ({
  Screen: EditTaskScreen,
  controller: new EditTaskController(taskToEditKey, editAllOccurrencesKey),
});

/** Gives a task another time. */
function EditTaskScreen() {
  const texts = useLocalizations();
  const controller = useRouteController(EditTaskController);
  return (
    <ScheduleForm
      title={texts.text('editTaskScreen.title')}
      patientName={getIfMade(PatientController)?.getName(patientOf(controller.taskToEdit))}
      isValid={controller.canSendTask}
      missing={controller.schedule.missing.map((row) => texts.text(`addTaskScreen.${row}`))}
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

import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import type { TaskModel } from '@/models/task.model';
import { TaskCategoryEnum } from '@/models/task_category';
import { ActionTaskExecutionType } from '../domain/action_task_execution_type';
import { completeTask, prepareMeasurement } from '../domain/carry_out_task';
import { TaskController } from '../domain/task.controller';
import { RejectTaskDialog } from './reject_task.dialog';

interface ActionOptions {
  isFromSummary: boolean;
  onDone?: () => void;
}

/** What a tap on a task's button does. */
export async function runTaskAction(
  task: TaskModel,
  action: ActionTaskExecutionType,
  { isFromSummary, onDone }: ActionOptions,
) {
  const origin = { updateFromSummary: isFromSummary };
  if (action !== ActionTaskExecutionType.accept) {
    const expired = action === ActionTaskExecutionType.expired;
    getIt(TaskController).startObservations(task);
    await rootNavigator.showDialog(() => <RejectTaskDialog task={task} {...origin} expired={expired} />);
  } else if (task.taskExecution.getTaskType() === TaskCategoryEnum.measurement) {
    await prepareMeasurement(task, origin);
    await rootNavigator.pushNamed('/measurement_screen');
  } else {
    onDone?.();
    await completeTask(task, origin);
  }
}

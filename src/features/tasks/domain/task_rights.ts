import { sessionManager } from '@/core/session/session_manager';
import type { TaskModel } from '@/models/task.model';
import { TaskCategoryEnum } from '@/models/task_category';

/** Whether the signed-in person can do something about the task now: carry it out, or say why not. */
export function canAct({ executed, executor, taskExecution }: TaskModel) {
  const isDue = taskExecution.isReadyToExecute() || taskExecution.isToBeJustify();
  const isForCarer = taskExecution.getTaskType() === TaskCategoryEnum.appointment;
  return !executed && executor === 'SELF' && isDue && (!isForCarer || sessionManager.hasProfile(['FCT']));
}

/** Medication is changed elsewhere. */
export function canChange({ executed, taskExecution, taskCreatorBasicInfo }: TaskModel) {
  const isPlain = !executed && taskExecution.getTaskType() !== TaskCategoryEnum.medication;
  return isPlain && isManagedByUser(taskCreatorBasicInfo.username);
}

/** Professional carers change what anybody has planned, everyone else only their own. */
export const isManagedByUser = (creator: string | null) =>
  sessionManager.hasProfile(['FCT']) || (creator !== null && creator === sessionManager.credentials.username);

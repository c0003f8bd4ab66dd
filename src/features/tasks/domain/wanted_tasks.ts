import { sessionManager } from '@/core/session/session_manager';
import type { TaskModel } from '@/models/task.model';
import type { TaskCategoryEnum } from '@/models/task_category';

/** Patients choose what they want help with: a summary leaves the other tasks out. */
export function isWanted({ taskExecution }: TaskModel): boolean {
  const { takeMeasurements, remindOfMedication, scheduleAppointments } = sessionManager;
  if (!sessionManager.hasProfile(['USR', 'INS'])) return true;
  const wishes: Partial<Record<TaskCategoryEnum, boolean>> = {
    measurement: takeMeasurements,
    medication: remindOfMedication,
    appointment: scheduleAppointments,
  };
  return wishes[taskExecution.getTaskType()] ?? true;
}

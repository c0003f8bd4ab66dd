import { getIt } from '@/core/injection/get_it';
import type { TaskModel } from '@/models/task.model';
import { TasksRepository } from '../../data/tasks.repository';
import { occurrenceOf } from '../occurrence';

/** Answers whether it is gone, with the whole series that it belongs to. */
export const deleteTask = (task: TaskModel) =>
  getIt(TasksRepository).deleteTask(task.affectedEntitiesID[0] ?? '', occurrenceOf(task).taskId);

import { getIt } from '@/core/injection/get_it';
import { TasksRepository } from '@/features/tasks/data/tasks.repository';
import { occurrenceOf } from '@/features/tasks/domain/occurrence';
import { TaskController } from '@/features/tasks/domain/task.controller';
import type { TaskModel } from '@/models/task.model';

/** The patient is on the line. */
export const recordStart = (task: TaskModel) =>
  getIt(TasksRepository).setTaskExecutionTime(occurrenceOf(task));

/** The carer has ended the appointment, or puts it off. */
export const reloadTasks = () => getIt(TaskController).getTasks();

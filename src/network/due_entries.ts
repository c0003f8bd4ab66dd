import { anything, mapOf } from '@/models/record';
import { ReminderModel } from '@/models/reminder.model';
import { TaskModel } from '@/models/task.model';
import { readableRecords } from './readable_records';

export interface DueEntries {
  tasks: readonly TaskModel[];
  reminders: readonly ReminderModel[];
  /** Some of them can't be read. */
  isIncomplete: boolean;
}

const entry = mapOf(anything);

/** The tasks and reminders of the server's list. What is neither is of no use here. */
export function dueEntriesIn(list: unknown): DueEntries {
  const { records, isIncomplete } = readableRecords(list, (item) => {
    const { taskExecution, taskInformation } = entry.read(item);
    return {
      tasks: taskExecution ? [TaskModel.fromJson(item)] : [],
      reminders: taskInformation ? [ReminderModel.fromJson(item)] : [],
    };
  });
  return {
    tasks: records.flatMap(({ tasks }) => tasks),
    reminders: records.flatMap(({ reminders }) => reminders),
    isIncomplete,
  };
}

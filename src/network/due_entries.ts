import { addDays, startOfDay, subDays } from 'date-fns';
import { StringExtension } from '@/core/extensions/string_extension';
import { anything, mapOf } from '@/models/record';
import { ReminderModel } from '@/models/reminder.model';
import { TaskModel } from '@/models/task.model';
import { formatDate } from '@/utils/date_format';
import { readableRecords } from './readable_records';

export interface DueEntries {
  tasks: readonly TaskModel[];
  reminders: readonly ReminderModel[];
  /** Some of them can't be read. */
  isIncomplete: boolean;
}

const { toLocalDate } = StringExtension;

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

/**
 * Asks for all that may be due on a day. The server can count its days by the clock of another place: what is due late in the
 * evening here then stands in its next one.
 */
export const aroundDay = (day: Date) => ({
  startDate: formatDate(subDays(day, 1)),
  endDate: formatDate(addDays(day, 1)),
});

/** What is due on a day: an entry belongs to each day that it touches. */
export function entriesOf(day: Date, { tasks, reminders }: Pick<DueEntries, 'tasks' | 'reminders'>) {
  const isDue = ({ begin, end }: { begin: string; end: string }) =>
    startOfDay(toLocalDate(begin)) <= day && startOfDay(day) <= toLocalDate(end);
  return {
    tasks: tasks.filter(({ taskExecution }) => isDue(taskExecution)),
    reminders: reminders.filter(({ taskInformation }) => isDue(taskInformation)),
  };
}

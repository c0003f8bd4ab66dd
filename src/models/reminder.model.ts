import { DataContentModel } from './data_content.model';
import { flag, jsonText, named, nested, omittable, record, text } from './record';
import { DefaultExecutionDateModel } from './schedule.model';
import { listedItems, TaskCreatorModel } from './task.model';

/** What a reminder says, and when. */
export class TaskInformationModel extends record({
  id: text,
  groupKey: text,
  /** ISO 8601, like the end. */
  begin: text,
  end: text,
  title: text,
  /** Empty when there is none. */
  description: text,
  category: text,
  dataContent: jsonText(nested(() => DataContentModel)),
  registerAppUserID: text,
}) {}

/** A personal entry that the server lists with the day's tasks. */
export class ReminderModel extends record({
  taskCreatorInformation: named(
    'taskCreatorBasicInfo',
    nested(() => TaskCreatorModel),
  ),
  appEntityID: text,
  taskInformation: nested(() => TaskInformationModel),
  executed: flag,
  succeed: named('succeded', flag),
}) {}

/** The reminders of the server's list, in which tasks stand too. */
export const remindersIn = (list: unknown) =>
  listedItems
    .read(list)
    .filter(({ taskInformation }) => taskInformation)
    .map((item) => ReminderModel.fromJson(item));

/** A reminder that is about to be sent. */
export class CreatedReminder extends record({
  title: text,
  description: omittable(text),
  defaultExecutionDate: nested(() => DefaultExecutionDateModel),
}) {}

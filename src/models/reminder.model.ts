import { DataContentModel } from './data_content.model';
import {
  anything,
  dateText,
  flag,
  jsonText,
  named,
  nested,
  omittable,
  optional,
  record,
  text,
  withDefault,
} from './record';
import { DefaultExecutionDateModel } from './schedule.model';
import { creator } from './task.model';

/** What a reminder says, and when. */
export class TaskInformationModel extends record({
  id: text,
  groupKey: optional(anything),
  begin: dateText,
  end: dateText,
  title: text,
  /** Empty when there is none. */
  description: withDefault(text, ''),
  category: optional(anything),
  dataContent: jsonText(nested(() => DataContentModel)),
  registerAppUserID: optional(anything),
}) {}

/** A personal entry that the server lists with the day's tasks. */
export class ReminderModel extends record({
  taskCreatorInformation: named('taskCreatorBasicInfo', creator),
  appEntityID: optional(anything),
  taskInformation: nested(() => TaskInformationModel),
  executed: flag,
  succeed: named('succeded', flag),
}) {}

/** A reminder that is about to be sent. */
export class CreatedReminder extends record({
  title: text,
  description: omittable(text),
  defaultExecutionDate: nested(() => DefaultExecutionDateModel),
}) {}

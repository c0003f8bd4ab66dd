import { addHours } from 'date-fns';
import { StringExtension } from '@/core/extensions/string_extension';
import { DataContentModel } from './data_content.model';
import {
  anything,
  dateText,
  integer,
  jsonText,
  listOf,
  nested,
  optional,
  record,
  text,
  withDefault,
} from './record';
import { TaskCategoryEnum } from './task_category';

/** For how many hours before its begin and after its end a task can be carried out. */
const windowHours = { appointment: 2, measurement: 0, medication: 2, custom: 12, unknown: 12 };

/** One occurrence of a task. */
export class TaskExecutionModel extends record({
  id: integer,
  groupKey: optional(anything),
  begin: dateText,
  end: dateText,
  title: text,
  description: withDefault(text, ''),
  category: text,
  externalTaskID: optional(anything),
  dataContent: jsonText(nested(() => DataContentModel)),
  taskExecutionType: optional(anything),
  interval: optional(anything),
  tolerance: optional(anything),
  executionPeriod: integer,
  numberExecutionsInPeriod: optional(anything),
  affectedTitle: optional(anything),
  affectedDescription: optional(anything),
  /** Tells the occurrences of a periodic task apart: they share their parent's id. */
  executionPeriodNumber: integer,
  executed: optional(anything),
  executionEntities: optional(listOf(anything)),
  /** The periodic task that this occurrence belongs to; requests then address it in place of `id`. */
  taskParentID: optional(integer),
  appID: optional(anything),
  isRestricted: optional(anything),
}) {
  getTaskType() {
    return TaskCategoryEnum.fromString(this.category);
  }

  /** It may be carried out now. */
  isReadyToExecute() {
    const now = new Date();
    return now > addHours(StringExtension.toLocalDate(this.begin), -this.hours) && now < this.lastMoment;
  }

  /** Its time has passed: it can only be justified. */
  isToBeJustify() {
    return new Date() > this.lastMoment;
  }

  private get hours() {
    return windowHours[this.getTaskType()];
  }

  private get lastMoment() {
    return addHours(StringExtension.toLocalDate(this.end), this.hours);
  }
}

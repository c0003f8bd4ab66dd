import { addHours } from 'date-fns';
import { StringExtension } from '@/core/extensions/string_extension';
import { DataContentModel } from './data_content.model';
import { anything, flag, integer, jsonText, listOf, nested, optional, record, text } from './record';
import { TaskCategoryEnum } from './task_category';

/** For how many hours before its begin and after its end a task can be carried out. */
const windowHours = { appointment: 2, measurement: 0, medication: 2, custom: 12, unknown: 12 };

/** One occurrence of a task. */
export class TaskExecutionModel extends record({
  id: integer,
  groupKey: text,
  /** ISO 8601, like the end. */
  begin: text,
  end: text,
  title: text,
  description: text,
  category: text,
  externalTaskID: text,
  dataContent: jsonText(nested(() => DataContentModel)),
  taskExecutionType: text,
  interval: integer,
  tolerance: integer,
  executionPeriod: integer,
  numberExecutionsInPeriod: text,
  affectedTitle: text,
  affectedDescription: text,
  /** Tells the occurrences of a periodic task apart: they share their parent's id. */
  executionPeriodNumber: integer,
  executed: flag,
  executionEntities: listOf(anything),
  /** The periodic task that this occurrence belongs to; requests then address it in place of `id`. */
  taskParentID: optional(integer),
  appID: integer,
  isRestricted: text,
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

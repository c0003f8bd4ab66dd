import { DataContentModel } from './data_content.model';
import { anything, flag, integer, jsonText, listOf, nested, optional, record, text } from './record';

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
}) {}

import { PeriodicityModel } from './periodicity.model';
import { flag, integer, listOf, nested, omittable, optional, record, text } from './record';

/** When the user is alerted of a task or reminder. */
export class NotificationAlertModel extends record({
  idEntity: optional(text),
  isExecuted: optional(flag),
  isNotification: optional(flag),
  name: optional(text),
  /** Minutes before the start. */
  value: optional(integer),
  requiresResolve: optional(flag),
}) {}

/** Dates are "yyyy-MM-dd", times "HH:mm:ss", both local. */
export class DateExecutionModel extends record({
  startTime: optional(text),
  startDate: optional(text),
  endTime: omittable(text),
  endDate: omittable(text),
  noEndDate: omittable(flag),
  /** The series ends after this many occurrences. */
  endsAfter: omittable(integer),
  allDay: optional(flag),
}) {}

export class ScheduleModel extends record({
  periodicity: omittable(nested(() => PeriodicityModel)),
  dateExecution: omittable(nested(() => DateExecutionModel)),
}) {}

/** When a task or reminder happens, and the alerts before it. */
export class DefaultExecutionDateModel extends record({
  notificationAlert: omittable(listOf(nested(() => NotificationAlertModel))),
  schedule: omittable(nested(() => ScheduleModel)),
}) {}

import { integer, optional, record, text } from './record';

/** A patient as a carer sees them. */
export class PatientModel extends record({
  idEntity: optional(integer),
  name: optional(text),
  username: optional(text),
  /** Relative to the server's base address. */
  imgUrl: optional(text),
  idAcademicDegree: optional(integer),
  institutionName: optional(text),
}) {}

/** What waits for a carer at one patient. */
export class PatientStatus extends record({
  idEntity: integer,
  name: text,
  imgUrl: text,
  numberOfAlerts: integer,
  numberOfNotifications: integer,
  /** In the critical state. */
  numberOfMeasurementsRed: integer,
  /** In the alert state. */
  numberOfMeasurementsOrange: integer,
  numberOfTasks: integer,
  numberOfUnreadMessages: integer,
  numberOfMeasurementsNotExecuted: integer,
}) {}

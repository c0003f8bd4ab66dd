import { integer, optional, record, text, withDefault } from './record';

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

const unused = withDefault(integer, 0);

/** What waits for a carer at one patient. */
export class PatientStatus extends record({
  idEntity: withDefault(integer, 0),
  name: text,
  /** Empty without a picture. */
  imgUrl: withDefault(text, ''),
  numberOfAlerts: unused,
  numberOfNotifications: unused,
  /** In the critical state. */
  numberOfMeasurementsRed: integer,
  /** In the alert state. */
  numberOfMeasurementsOrange: integer,
  numberOfTasks: integer,
  numberOfUnreadMessages: unused,
  numberOfMeasurementsNotExecuted: unused,
}) {}

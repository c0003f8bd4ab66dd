import { flag, integer, named, nested, record, text } from './record';

/** The settings that help to understand an error. */
export class SharedPreferencesModel extends record({
  pinEnabled: flag,
  biometricsEnabled: flag,
  patternEnabled: flag,
  firstTimeLogin: flag,
  takeMeasurements: flag,
  remindOfMedication: flag,
  scheduleAppointments: flag,
  passiveModeActive: flag,
}) {}

export class ErrorReport extends record({
  availableMemSize: integer,
  buildType: text,
  username: text,
  userEmail: text,
  // The server's own spelling.
  androidVersion: named('androidVerion', text),
  stackTrace: text,
  reportId: text,
  manufacturer: text,
  userComment: text,
  appVersionCode: text,
  isSilent: flag,
  appVersionName: text,
  userCrashDate: text,
  phoneModel: text,
  exception: text,
  sharedPreferences: nested(() => SharedPreferencesModel),
  applicationLog: text,
}) {}

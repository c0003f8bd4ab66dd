/*
 * Takes error reports from the application and appends them to data.errorReports. The route also
 * answers without a session, though a token that is sent still gets verified. The body must be
 * JSON, since the integer and bool shapes want real numbers and booleans, not the texts of a form.
 */
import { signedOut } from './route';
import { bool, integer, object, text } from './shapes';

export const reportsRoutes = [
  signedOut(
    'POST',
    '/rest/FeedbackManager/MobileReport',
    {
      availableMemSize: integer,
      buildType: text,
      username: text,
      userEmail: text,
      androidVerion: text,
      stackTrace: text,
      reportId: text,
      manufacturer: text,
      userComment: text,
      appVersionCode: text,
      isSilent: bool,
      appVersionName: text,
      userCrashDate: text,
      phoneModel: text,
      exception: text,
      sharedPreferences: object({
        pinEnabled: bool,
        biometricsEnabled: bool,
        patternEnabled: bool,
        firstTimeLogin: bool,
        takeMeasurements: bool,
        remindOfMedication: bool,
        scheduleAppointments: bool,
        passiveModeActive: bool,
      }),
      applicationLog: text,
    },
    ({ data, fields }) => {
      // The stored report also holds the session fields, such as language and timezone, because
      // signedOut leaves them among the fields.
      data.errorReports.push(fields);
    },
    { body: 'json' },
  ),
];

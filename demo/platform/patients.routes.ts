/*
 * Answers with the patients that patientsOf yields for a call, once as plain entries and once with
 * counts of what is open for each. For the counts, the states of a patient's last measurements are
 * passed into status, which combines them with chats, tasks, completions and notifications. The
 * route then looks at the finished counts to decide who stays in the list.
 */
import type { Account } from '../data/account';
import { occurrencesBetween } from '../data/care_plan';
import type { PlatformData } from '../data/platform_data';
import { patientsOf } from './access';
import { lastMeasurements } from './measurements.routes';
import { signedIn } from './route';
import { oneOf } from './shapes';

/**
 * oneOf refuses a missing value, so a status request has to send each of the six show fields as
 * "true" or it gets a 400.
 */
const shown = oneOf('true');

function status(data: PlatformData, carer: Account, patient: Account, states: number[]) {
  const { username, idEntity, person, profile } = patient;
  // Unread is meant from the carer's side: only the patient's chats that have the carer as a
  // member are asked.
  const unread = data.chats
    .of(patient)
    .filter(({ members }) => members.includes(carer))
    .flatMap(({ idChat }) => data.chats.unreadBy(carer, idChat));
  // States other than 1 and 2 appear in neither of the two measurement numbers.
  const count = (state: number) => states.filter((each) => each === state).length;
  const now = new Date();
  const open = data.tasks
    .filter((task) => task.patient === username)
    .flatMap((task) => occurrencesBetween(task, now, now))
    .filter(({ task, period }) => {
      // Completions count per task and period. With timesPeriod 3, two completions leave the
      // occurrence open (2 < 3) and a third closes it.
      const done = data.completions.filter((each) => each.idTask === task.id && each.periodIndex === period);
      return done.length < task.timesPeriod;
    });
  // These are the patient's own notifications, not the carer's. An unseen one of type HLT is
  // counted twice, as an alert and as a notification.
  const unseen = data.notifications.filter((each) => each.username === username && !each.watched);
  // The filter of the status route takes every key but idEntity, name and imgUrl for a count. A
  // new field that is no count must be taken out there too, or a positive number in it keeps a
  // patient with nothing open in the list.
  return {
    idEntity,
    name: person.name,
    imgUrl: profile.imgUrl,
    numberOfAlerts: unseen.filter((each) => each.type === 'HLT').length,
    numberOfNotifications: unseen.length,
    numberOfMeasurementsRed: count(2),
    numberOfMeasurementsOrange: count(1),
    numberOfTasks: open.length,
    numberOfUnreadMessages: unread.length,
    numberOfMeasurementsNotExecuted: open.filter(({ task, end }) => task.category === '1' && end < now)
      .length,
  };
}

/**
 * The institution name is looked up across the patient's profiles by the institution of the
 * session; the `!` relies on patientsOf yielding only patients who have it.
 */
export const patientsRoutes = [
  signedIn('GET', '/rest/WsDataManager/Patients', {}, (call) =>
    patientsOf(call).map(({ username, idEntity, person, profile }) => ({
      idEntity,
      name: person.name,
      username,
      imgUrl: profile.imgUrl,
      idAcademicDegree: profile.idAcademicDegree,
      institutionName: Object.values(person.institutions)
        .flat()
        .find((each) => each.idInstitution === call.idInstitution)!.name,
    })),
  ),
  signedIn(
    'GET',
    '/rest/WsDataManager/Patients/Status',
    {
      showAlerts: shown,
      showMeasurements: shown,
      showMeasurementNotExecuted: shown,
      showNotifications: shown,
      showTasks: shown,
      showUnreadMessages: shown,
    },
    // A patient for whom there is nothing to count is left out.
    (call) =>
      patientsOf(call)
        .map((each) =>
          status(
            call.data,
            call.account,
            each,
            lastMeasurements(call.data, each).map(({ state }) => state),
          ),
        )
        .filter(({ idEntity, name, imgUrl, ...counts }) => Object.values(counts).some((count) => count > 0)),
  ),
];

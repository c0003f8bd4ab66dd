import { personInView } from './access';
import { signedIn } from './route';
import { day, json, like, list, object, text } from './shapes';

const moment = like(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/, 'a date and time (yyyy-MM-dd HH:mm:ss)');
const activity = object({
  type: like(/^[A-Z][A-Z0-9_]*$/, 'the name of an activity in capitals'),
  startDate: moment,
  endDate: moment,
});

export const activitiesRoutes = [
  signedIn('GET', '/rest/Mobile/Mhr/Activities', { username: text, startDate: day, endDate: day }, (call) => {
    const { username, startDate, endDate } = call.fields;
    const person = personInView(call, username);
    return call.data.recordedActivities
      .filter((each) => each.username === person.username)
      .filter(({ startDate: start }) => start.slice(0, 10) >= startDate && start.slice(0, 10) <= endDate)
      .map(({ username: _, ...sent }) => sent);
  }),
  signedIn('POST', '/rest/Mobile/Mhr/Activities', { data: json(list(activity)) }, (call) => {
    const { account, data, fields } = call;
    for (const { type, startDate, endDate } of fields.data) {
      data.recordedActivities.push({
        username: account.username,
        type,
        startDate: startDate.replace(' ', 'T'),
        endDate: endDate.replace(' ', 'T'),
      });
    }
    if (fields.data.length > 0) account.lastUploads.activities = new Date();
  }),
  signedIn('GET', '/rest/Mobile/Mhr/GoogleFit/LastUpdate', {}, ({ account }) => account.lastUploads),
];

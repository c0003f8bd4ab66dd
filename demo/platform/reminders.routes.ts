/*
 * Creates, changes and deletes reminders, and presents those of a range of days as entries of the
 * task list. New and changed reminders pass the same dates shape, which span relies on when it
 * parses the stored texts. span yields the begin and end that reminderItems selects by and
 * reminderItem sends. Change and deletion both go through reminderOf before they touch the shared
 * data.reminders array.
 */
import { addDays, parseISO } from 'date-fns';
import type { PlatformData } from '../data/platform_data';
import type { Reminder, ReminderDates } from '../data/reminders';
import { personSummary } from './people';
import { Refusal } from './refusal';
import { signedIn } from './route';
import { bool, day, integer, json, like, list, nullable, object, optional, text } from './shapes';

/**
 * Seconds are required and a fraction has three or six digits: "08:30:00" and "08:30:00.125" fit,
 * "8:30:00" and "24:00:00" do not.
 */
const timeOfDay = like(/^([01]\d|2[0-3]):[0-5]\d:[0-5]\d(\.\d{3}(\d{3})?)?$/, 'a time of day');

/**
 * The field arrives as a text that holds JSON. A nullable key must be present even when it is
 * null, whereas an optional one may be missing but not null.
 */
const dates = json(
  object<ReminderDates>({
    notificationAlert: optional(
      list(
        object({
          idEntity: nullable(text),
          isExecuted: nullable(bool),
          isNotification: nullable(bool),
          name: nullable(text),
          value: nullable(integer),
          requiresResolve: nullable(bool),
        }),
      ),
    ),
    schedule: object({
      dateExecution: object({
        startDate: day,
        startTime: timeOfDay,
        endDate: optional(day),
        endTime: optional(timeOfDay),
        allDay: nullable(bool),
      }),
    }),
  }),
);

/**
 * Without endTime the reminder is a single moment, even if an endDate was sent; without endDate it
 * ends on the start day. So 08:30:00 with endTime 09:00:00 lasts half an hour. The texts carry no
 * zone, so parseISO reads them in the local time of the process.
 */
function span({ startDate, startTime, endDate, endTime }: ReminderDates['schedule']['dateExecution']) {
  const begin = parseISO(`${startDate}T${startTime}`);
  return { begin, end: endTime ? parseISO(`${endDate ?? startDate}T${endTime}`) : begin };
}

/**
 * Fits a reminder into the form of a task, with null for what only a task has. executed depends on
 * the clock alone and turns true once the end has passed. The `!` needs the owner's account to
 * exist.
 */
function reminderItem(reminder: Reminder, data: PlatformData) {
  const { begin, end } = span(reminder.dates.schedule.dateExecution);
  return {
    appEntityID: '1',
    taskExecution: null,
    taskInformation: {
      id: String(reminder.id),
      groupKey: `reminder-${reminder.id}`,
      begin: begin.toISOString(),
      end: end.toISOString(),
      title: reminder.title,
      description: reminder.description,
      category: '0',
      dataContent: JSON.stringify({
        idTaskCategory: null,
        dataTypeGroupCode: null,
        idTaskDefinition: null,
        defaultExecutionDate: reminder.dates,
        executant: null,
        defaultValues: null,
      }),
      registerAppUserID: String(data.account(reminder.username)!.idEntity),
    },
    taskCreatorBasicInfo: personSummary(data, reminder.username),
    executed: end < new Date(),
    succeded: false,
  };
}

/** A person's reminders of the days from `first` to `last`, as they stand in the list of tasks. */
export const reminderItems = (data: PlatformData, username: string, first: Date, last: Date) =>
  data.reminders
    .filter((reminder) => {
      // Keeps whatever overlaps the range. With last at midnight, the added day takes in all of
      // that day: a reminder at 23:30 on it is kept, one at 00:00 on the next is not. One that
      // ends exactly at first is kept.
      const { begin, end } = span(reminder.dates.schedule.dateExecution);
      return reminder.username === username && begin < addDays(last, 1) && end >= first;
    })
    .map((reminder) => reminderItem(reminder, data));

/**
 * Returns the stored object itself, not a copy, because PUT changes it in place and DELETE looks
 * it up by identity. The profile FCT may reach reminders of other people.
 */
function reminderOf(data: PlatformData, id: number, username: string, profile: string) {
  const reminder = data.reminders.find((each) => each.id === id);
  if (!reminder) throw new Refusal(404, 'there is no such reminder');
  if (reminder.username !== username && profile !== 'FCT') {
    throw new Refusal(403, 'this reminder belongs to someone else');
  }
  return reminder;
}

export const remindersRoutes = [
  signedIn(
    'POST',
    '/rest/WsDataManager/Reminder/New',
    { title: text, defaultExecutionDate: dates, description: optional(text) },
    ({ data, account, fields }) => {
      // The 500 gives an empty list the first id 501, where Math.max without arguments would yield
      // -Infinity. With 501 and 507 stored, the next id is 508.
      const id = Math.max(500, ...data.reminders.map((each) => each.id)) + 1;
      data.reminders.push({
        id,
        username: account.username,
        title: fields.title,
        description: fields.description ?? '',
        dates: fields.defaultExecutionDate,
      });
    },
  ),
  signedIn(
    'PUT',
    '/rest/WsDataManager/Reminder/:id',
    { title: text, defaultExecutionDate: dates, description: text },
    ({ data, id, account, profile, fields }) => {
      const { title, description, defaultExecutionDate } = fields;
      Object.assign(reminderOf(data, id, account.username, profile), {
        title,
        description,
        dates: defaultExecutionDate,
      });
    },
  ),
  signedIn('DELETE', '/rest/WsDataManager/Reminder/:id', {}, ({ data, id, account, profile }) => {
    const reminder = reminderOf(data, id, account.username, profile);
    // reminderOf has thrown if there is no such reminder, so indexOf cannot give -1, which would
    // make splice remove the last one.
    data.reminders.splice(data.reminders.indexOf(reminder), 1);
  }),
];

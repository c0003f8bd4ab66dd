/*
 * Plans, changes and deletes care tasks, and records how appointments are held. A task arrives as
 * JSON text: plannedTask checks its form, schedule checks that its times agree, and planned finds
 * the activity and the executant and returns the fields to store. Both add and the editing routes
 * go through planned, so new and changed tasks obey the same rules. Tasks live in data.tasks,
 * while a held appointment is noted in lists of its own and leaves the task unchanged.
 */
import { differenceInMinutes, parseISO } from 'date-fns';
import { activityCategories, findActivity } from '../data/activities';
import { type CareTask, occurrence, type Repetition } from '../data/care_plan';
import type { PlatformData } from '../data/platform_data';
import { patientsOf } from './access';
import { Refusal } from './refusal';
import { signedIn } from './route';
import {
  bool,
  day,
  digits,
  flag,
  integer,
  json,
  like,
  list,
  nullable,
  object,
  optional,
  type Shape,
  text,
} from './shapes';

const timeOfDay = like(/^([01]\d|2[0-3]):[0-5]\d:[0-5]\d$/, 'a time of day (HH:mm:ss)');
/**
 * The place in this list is the number sent as the type of periodicity, from 0 for single to 3 for
 * weekly, so the order must not change.
 */
const repetitions: readonly Repetition[] = ['single', 'hourly', 'daily', 'weekly'];

const plannedTask = json(
  object({
    idTaskDefinition: like(/^\d+$/, 'an activity'),
    defaultExecutionDate: object({
      notificationAlert: list(
        object({
          idEntity: text,
          isExecuted: bool,
          isNotification: bool,
          name: text,
          value: integer,
          requiresResolve: bool,
        }),
      ),
      schedule: object({
        periodicity: object({
          type: integer,
          subtype: nullable(integer),
          options: optional(integer),
          timesPeriod: optional(integer),
        }),
        dateExecution: object({
          startTime: timeOfDay,
          startDate: day,
          endTime: optional(timeOfDay),
          endDate: optional(day),
          noEndDate: optional(bool),
          endsAfter: optional(integer),
          allDay: nullable(bool),
        }),
      }),
    }),
    defaultValues: optional(
      list(
        object({
          idTaskParameter: nullable(integer),
          isComposed: nullable(bool),
          parameterName: nullable(text),
          composedValues: nullable(text),
          defaultValue: nullable(text),
          isEditable: nullable(bool),
        }),
      ),
    ),
    executant: like(/^\d+$/, 'an entity id'),
  }),
);
/**
 * Derived from the shape above, so a field changed there changes here too.
 */
type PlannedTask = typeof plannedTask extends Shape<infer T> ? T : never;

/** What the schedule says, when it says it without contradicting itself. */
function schedule({ defaultExecutionDate }: PlannedTask) {
  const { periodicity, dateExecution } = defaultExecutionDate.schedule;
  const { startDate, startTime, endDate, endTime, endsAfter = null, noEndDate = false } = dateExecution;
  // A type outside 0 to 3 finds nothing here and is refused.
  const repeats = repetitions[periodicity.type];
  if (!repeats) throw new Refusal(400, 'there is no such repetition');
  const firstBegin = parseISO(`${startDate}T${startTime}`);
  const isSingle = repeats === 'single';
  if ((isSingle || repeats === 'daily') && !endTime) throw new Refusal(400, 'an end time is wanted');
  if (isSingle && !endDate) throw new Refusal(400, 'an end date is wanted');
  // Just one of the three ways to end may be given. A single task must have an end date, so it can
  // have neither a count nor noEndDate.
  const ends = [noEndDate, endsAfter !== null, endDate !== undefined].filter(Boolean);
  if (ends.length !== 1) throw new Refusal(400, 'the series ends never, after a number of times or on a day');
  // For a single task endDate is the day on which it ends. In a series it is the last day of the
  // whole series, so the length of one occurrence is measured on the start day.
  const end = endTime && parseISO(`${isSingle ? endDate : startDate}T${endTime}`);
  // Without an end time, which hourly and weekly tasks may leave out, it lasts 60 minutes. Daily
  // from 22:00 to 06:00 first gives -960 and then, with a day added, 480. Equal times give a daily
  // task the full 1440 minutes.
  const between = end ? differenceInMinutes(end, firstBegin) : 60;
  // What is due every day may go on over the night.
  const minutes = between <= 0 && repeats === 'daily' ? between + 24 * 60 : between;
  // A daily task no longer gets here with a negative number. Zero is accepted, so a single task
  // may begin and end at the same time.
  if (minutes < 0) throw new Refusal(400, 'it ends before it begins');
  // A single task has neither a count nor a last day, as its length already says when it ends. The
  // step is at least 1, even when options is 0 or absent.
  return {
    firstBegin,
    minutes,
    repeats,
    every: Math.max(1, periodicity.options ?? 1),
    timesPeriod: periodicity.timesPeriod ?? 1,
    endsAfter: isSingle ? null : endsAfter,
    lastDay: isSingle || !endDate ? null : parseISO(endDate),
  };
}

function planned(task: PlannedTask, data: PlatformData) {
  const found = findActivity(Number(task.idTaskDefinition));
  if (!found) throw new Refusal(404, 'there is no such activity');
  const executant = data.accounts.find(({ idEntity }) => idEntity === Number(task.executant));
  if (!executant) throw new Refusal(404, 'there is nobody who could carry it out');
  const { category, activity } = found;
  // The activity and the executant arrive as digits in a text and are stored as the activity's own
  // id and the user name. Only the first alert is used, and an empty list of alerts means 0
  // minutes.
  return {
    ...schedule(task),
    executant: executant.username,
    idDefinition: activity.id,
    category: String(category),
    title: category === 1 ? 'measurement' : activity.name,
    dataTypeGroupCode: activity.dataTypeGroupCode ?? null,
    alertMinutes: task.defaultExecutionDate.notificationAlert[0]?.value ?? 0,
  };
}

/**
 * Whatever patientsOf accepts, so a route can hand its call on as it is.
 */
type Viewer = Parameters<typeof patientsOf>[0];

function patientWith(idEntity: number, viewer: Viewer) {
  const patient = patientsOf(viewer).find((each) => each.idEntity === idEntity);
  if (!patient) throw new Refusal(403, 'this is no patient of the one who plans');
  return patient.username;
}

function add(task: PlannedTask, idEntity: number, viewer: Viewer) {
  const { data, account } = viewer;
  if (!['FCT', 'ICT'].includes(viewer.profile)) throw new Refusal(403, 'only professional carers plan tasks');
  // The new task is built in full before it is pushed, so a refusal from patientWith or planned
  // leaves the list as it was. The id is one above the highest so far and at least 1001: after
  // 1001 and 1007 comes 1008.
  data.tasks.push({
    id: Math.max(1000, ...data.tasks.map(({ id }) => id)) + 1,
    patient: patientWith(idEntity, viewer),
    creator: account.username,
    description: '',
    medication: null,
    moved: {},
    ...planned(task, data),
  });
}

/** The task, if the one who asks may change it for this patient. */
function managedTask(id: number, idEntity: number, { data, account, profile }: Viewer): CareTask {
  const task = data.tasks.find((each) => each.id === id);
  if (!task) throw new Refusal(404, 'there is no such task');
  // The entity sent along must be the patient of the task, so a wrong pair of ids is refused
  // instead of changing another person's task.
  if (data.account(task.patient)!.idEntity !== idEntity) throw new Refusal(400, 'it is not for this person');
  // The profile FCT may change what others planned; other profiles may change just what they
  // created.
  if (profile !== 'FCT' && task.creator !== account.username)
    throw new Refusal(403, 'somebody else planned it');
  return task;
}

/**
 * idPeriod decides how far a change reaches: without it the whole task is changed, with it a
 * single occurrence.
 */
const edited = { idEntity: digits, task: plannedTask, idPeriod: optional(digits) };

/** Each kind of task is changed under its own path. */
const editing = (path: string, categories: readonly string[]) =>
  signedIn('PUT', `/rest/WsDataManager/${path}/:id`, edited, (call) => {
    const { id, data, fields } = call;
    const task = managedTask(id, fields.idEntity, call);
    if (!categories.includes(task.category)) throw new Refusal(400, `this task is not changed as "${path}"`);
    // Begin and length are taken out because they are stored in different places: on the task
    // itself or under moved.
    const { firstBegin: begin, minutes, ...change } = planned(fields.task, data);
    if (change.idDefinition !== task.idDefinition) throw new Refusal(400, 'it is another activity');
    if (fields.idPeriod === undefined) {
      // The id, patient, creator, description and medication are not among the changes and stay.
      // Occurrences moved earlier belong to the old schedule, so they are forgotten.
      Object.assign(task, { ...change, firstBegin: begin, minutes, moved: {} });
      return;
    }
    const due = occurrence(task, fields.idPeriod);
    if (!due) throw new Refusal(404, 'there is no such occurrence');
    // This is about the task in the request, which describes one occurrence and so must be single,
    // even if the stored task repeats.
    if (change.repeats !== 'single') throw new Refusal(400, 'one occurrence does not repeat');
    // Just the begin and the end are kept for the occurrence; an executant or alert sent along has
    // no effect here. The length is turned from minutes into milliseconds, so 90 minutes add
    // 5,400,000.
    task.moved[due.period] = { begin, end: new Date(begin.getTime() + minutes * 60_000) };
  });

const ofOccurrence = { idTask: digits, periodIndex: digits };

/**
 * Finds an occurrence of a task in category 4 or 5, the same two that the "Appointment" path
 * edits, and insists that the user is its executant. The result is the common part of what the two
 * routes below store, stamped with the present time.
 */
function appointment(data: PlatformData, username: string, idTask: number, periodIndex: number) {
  const task = data.tasks.find((each) => each.id === idTask && ['4', '5'].includes(each.category));
  if (!task || !occurrence(task, periodIndex)) throw new Refusal(404, 'there is no such appointment');
  if (task.executant !== username) throw new Refusal(403, 'somebody else holds this appointment');
  return { idTask, periodIndex, username, at: new Date().toISOString() };
}

/** Visits are arranged with those who make them. */
const offeredCategories = activityCategories.filter(({ name }) => name !== 'Visit');

/** How carers plan tasks and hold appointments. */
export const taskPlanningRoutes = [
  signedIn('GET', '/rest/WsDataManager/Activities', {}, () =>
    offeredCategories.map(({ id, name, activities }) => ({
      taskCategory: { idTaskCategory: id, categoryName: name },
      taskDefinitionList: activities.map((activity) => ({
        idTaskDefinition: activity.id,
        taskName: activity.name,
        dateCreation: '2026-01-15',
        isDataTypeGroup: activity.dataTypeGroupCode !== undefined,
        idTaskType: 1,
        idTaskCategory: id,
        taskParametersList: [],
        defaultParameters: null,
        isHealthTask: true,
        ...(activity.dataTypeGroupCode && { dataTypeGroupCode: activity.dataTypeGroupCode }),
      })),
    })),
  ),
  signedIn(
    'POST',
    '/rest/WsDataManager/Task/New',
    { task: plannedTask, idEntities: like(/^\d+(,\d+)*$/, 'entity ids joined by commas') },
    (call) => {
      // Each patient gets a task with an id of its own, so one can be changed or deleted later
      // without touching the others.
      for (const id of call.fields.idEntities.split(',')) add(call.fields.task, Number(id), call);
    },
  ),
  signedIn('POST', '/rest/WsDataManager/Appointment/New', { task: plannedTask, idEntity: digits }, (call) => {
    add(call.fields.task, call.fields.idEntity, call);
  }),
  editing('Task', ['1', '3', '7']),
  editing('MedicationTask', ['2']),
  editing('Appointment', ['4', '5']),
  signedIn('DELETE', '/rest/WsDataManager/Task/:id', { idEntity: digits }, (call) => {
    const { tasks } = call.data;
    // managedTask runs before the removal, so a refusal deletes nothing. It returns the very
    // object from the list, so indexOf is sure to find it; a copy would give -1 and remove the
    // last task instead.
    tasks.splice(tasks.indexOf(managedTask(call.id, call.fields.idEntity, call)), 1);
  }),
  signedIn(
    'POST',
    '/rest/WsDataManager/Task/EndAppointment',
    { ...ofOccurrence, external: flag },
    ({ data, account, fields }) => {
      // An appointment held elsewhere is stored as done like the others; external changes just the
      // remark.
      const held = appointment(data, account.username, fields.idTask, fields.periodIndex);
      const observations = fields.external ? 'Held elsewhere' : '';
      data.completions.push({ ...held, done: true, expired: false, observations });
    },
  ),
  signedIn('POST', '/rest/WsDataManager/Task/TimeExecution', ofOccurrence, ({ data, account, fields }) => {
    // Noting the time of a call does not complete the appointment, so no completion is added here.
    const { idTask, periodIndex, at } = appointment(
      data,
      account.username,
      fields.idTask,
      fields.periodIndex,
    );
    data.callTimes.push({ idTask, periodIndex, at });
  }),
  signedIn('POST', '/rest/Mobile/Agenda/Request/Appointment', {}, ({ data, account }) => {
    data.callRequests.push(account.username);
  }),
];

/*
 * Lists what is due for a person within a span of days, and takes in reports of what was done.
 * Tasks are spread into occurrences, and taskItem joins each with its schedule and its reports.
 * The reports are not kept on the task but in data.completions, tied to an occurrence by task id
 * and period, so a report to the second route shows in the next listing.
 */
import { addMinutes, format, parseISO } from 'date-fns';
import { type Occurrence, occurrence, occurrencesBetween } from '../data/care_plan';
import type { Completion, PlatformData } from '../data/platform_data';
import { personInView } from './access';
import { personSummary } from './people';
import { Refusal } from './refusal';
import { reminderItems } from './reminders.routes';
import { signedIn } from './route';
import { day, digits, flag, optional, text } from './shapes';

/**
 * These numbers must match the order of the repetitions in task_planning.routes.ts, or a task
 * would be shown with another repetition than it was planned with.
 */
const repetitionCodes = { single: 0, hourly: 1, daily: 2, weekly: 3 };

function parameters({ task: { medication } }: Occurrence) {
  // A task without medication has an empty list, not four empty parameters.
  if (!medication) return [];
  const { dosage, name, form, indications } = medication;
  // Marking the rows as constant keeps each one a tuple, so the number and the texts keep their
  // own types when they are taken apart below.
  return [
    [1, 'Dosage', dosage] as const,
    [2, 'Medicine', name] as const,
    [3, 'Form', form] as const,
    [4, 'Indications', indications] as const,
  ].map(([idTaskParameter, parameterName, defaultValue]) => ({
    idTaskParameter,
    isComposed: false,
    parameterName,
    composedValues: null,
    defaultValue,
    isEditable: true,
  }));
}

function dateExecution({ task, begin, end }: Occurrence) {
  const { firstBegin, minutes, repeats, endsAfter, lastDay } = task;
  // A single task shows the times of the occurrence itself. A series shows its schedule, counted
  // from its very first begin, whichever occurrence is being listed.
  const [from, until] = repeats === 'single' ? [begin, end] : [firstBegin, addMinutes(firstBegin, minutes)];
  const hasEndTime = repeats === 'single' || repeats === 'daily';
  // The day on which a single task ends, but for a series the last day of the whole series, or
  // null if it has none.
  const endDate = repeats === 'single' ? until : lastDay;
  // Spreading false or null adds no key, so what does not apply is left out. For tasks built by
  // schedule, just one way of ending is stated: an end date, a count or a true noEndDate.
  return {
    startTime: format(from, 'HH:mm:ss'),
    startDate: format(from, 'yyyy-MM-dd'),
    ...(hasEndTime && { endTime: format(until, 'HH:mm:ss') }),
    ...(endDate && { endDate: format(endDate, 'yyyy-MM-dd') }),
    ...(endsAfter !== null && { endsAfter }),
    noEndDate: repeats !== 'single' && !lastDay && endsAfter === null,
    allDay: null,
  };
}

const content = (due: Occurrence) => {
  // taskItem puts this into its reply as JSON text. A single task reports 0 as its options,
  // although its stored step is 1.
  const { task } = due;
  return {
    idTaskCategory: Number(task.category),
    dataTypeGroupCode: task.dataTypeGroupCode,
    idTaskDefinition: task.idDefinition,
    defaultExecutionDate: {
      notificationAlert: [
        {
          idEntity: '1',
          isExecuted: false,
          isNotification: true,
          name: 'name',
          value: task.alertMinutes,
          requiresResolve: true,
        },
      ],
      schedule: {
        periodicity: {
          type: repetitionCodes[task.repeats],
          subtype: null,
          options: task.repeats === 'single' ? 0 : task.every,
          timesPeriod: task.timesPeriod,
        },
        dateExecution: dateExecution(due),
      },
    },
    executant: task.executant,
    defaultValues: parameters(due),
  };
};

/**
 * The task id alone is not enough, since the occurrences of a series share it; the period tells
 * them apart.
 */
const isFor = (due: Occurrence, completion: Completion) =>
  completion.idTask === due.task.id && completion.periodIndex === due.period;

function taskItem(due: Occurrence, data: PlatformData, viewer: string) {
  const { task } = due;
  const outcomes = data.completions.filter((completion) => isFor(due, completion));
  // If something is due 3 times in a period, two reports leave it open and the third completes it.
  // Reports that it was not done count too, but then succeded is false.
  const executed = outcomes.length >= task.timesPeriod;
  const inSeries = task.repeats !== 'single';
  // The viewer is tested first: patients who look at a task they carry out themselves see SELF,
  // while a carer who looks at the same task sees PATIENT.
  const executor = task.executant === viewer ? 'SELF' : task.executant === task.patient ? 'PATIENT' : 'OTHER';
  return {
    appEntityID: null,
    taskExecution: {
      // An occurrence of a series has no id of its own.
      id: inSeries ? 0 : task.id,
      groupKey: `task-${task.id}`,
      begin: due.begin.toISOString(),
      end: due.end.toISOString(),
      title: task.title,
      description: task.description,
      category: task.category,
      externalTaskID: String(task.id),
      dataContent: JSON.stringify(content(due)),
      taskExecutionType: 'SCHEDULED',
      interval: task.every,
      tolerance: 0,
      executionPeriod: due.period,
      numberExecutionsInPeriod: String(task.timesPeriod),
      affectedTitle: task.title,
      affectedDescription: task.description,
      executionPeriodNumber: due.period,
      executed,
      executionEntities: [],
      taskParentID: inSeries ? task.id : null,
      appID: 1,
      isRestricted: 'false',
    },
    taskCreatorBasicInfo: personSummary(data, task.creator),
    affectedEntitiesID: [String(data.account(task.patient)!.idEntity)],
    associatedEntitiesID: [String(data.account(task.executant)!.idEntity)],
    executed,
    succeded: executed && outcomes.every((outcome) => outcome.done),
    executor,
    executionsData: outcomes.map((outcome) => ({
      succeded: outcome.done,
      executerAppID: null,
      executionTime: outcome.at,
      comments: outcome.observations,
    })),
  };
}

function period(fields: { date?: string; startDate?: string; endDate?: string }) {
  const { date, startDate, endDate } = fields;
  // One date becomes a span that begins and ends on the same day. Half a span, a date mixed with a
  // span, or nothing at all is refused.
  if (date && !startDate && !endDate) return [date, date] as const;
  if (!date && startDate && endDate) return [startDate, endDate] as const;
  throw new Refusal(400, 'either "date" is wanted, or "startDate" with "endDate"');
}

export const tasksRoutes = [
  signedIn(
    'GET',
    '/rest/WsDataManager/Tasks',
    { date: optional(day), startDate: optional(day), endDate: optional(day), username: text },
    (call) => {
      const { data, account, fields } = call;
      const { username } = personInView(call, fields.username);
      // parseISO gives midnight in local time, so for one date both ends are the same moment.
      const [first, last] = period(fields).map((each) => parseISO(each));
      // One filter tests both roles, so a task that people carry out for themselves is not listed
      // twice. The person in view decides which tasks appear; the one who is signed in affects
      // just the executor in each item.
      const tasks = data.tasks
        .filter((task) => task.patient === username || task.executant === username)
        .flatMap((task) => occurrencesBetween(task, first!, last!))
        .map((due) => taskItem(due, data, account.username));
      return [...tasks, ...reminderItems(data, username, first!, last!)];
    },
  ),
  signedIn(
    'POST',
    '/rest/WsDataManager/Task/Done',
    { idTask: digits, periodIndex: digits, done: flag, expired: flag, observations: text },
    (call) => {
      const { idTask, periodIndex, done, expired, observations } = call.fields;
      const task = call.data.tasks.find((each) => each.id === idTask);
      // The period must belong to the task's schedule, or the report would be tied to an
      // occurrence that does not exist.
      if (!task || !occurrence(task, periodIndex)) throw new Refusal(404, 'there is no such task');
      // Called for the refusal it may raise, so it has to come before the report is stored.
      personInView(call, task.patient);
      // A report is added and never replaces an earlier one, because taskItem counts them. The
      // user is the one who reports, who need not be the executant, and the time is that of the
      // report.
      call.data.completions.push({
        idTask,
        periodIndex,
        done,
        expired,
        observations,
        username: call.account.username,
        at: new Date().toISOString(),
      });
    },
  ),
];

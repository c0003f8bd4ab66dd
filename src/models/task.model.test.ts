/*
 * Checks how tasks, reminders and schedules are read from the server's JSON and written back. The
 * task cases start from the valid occurrence of `taskExecutionJson` and change one part of it.
 * Data content travels as JSON text inside the JSON, so the fixtures write it with
 * `dataContentText` and the models parse it again.
 */
import { expect, test } from 'vitest';
import { ReminderModel } from './reminder.model';
import { DateExecutionModel, DefaultExecutionDateModel, ScheduleModel } from './schedule.model';
import { TaskModel } from './task.model';
import { dataContentText, taskExecutionJson } from './testing/task_json';

const taskWith = (defaultValues?: object[]) =>
  TaskModel.fromJson({ taskExecution: taskExecutionJson({ defaultValues }), taskCreatorBasicInfo: {} });

test('a task with nothing but its occurrence reads with defaults, and writes every key', () => {
  const task = TaskModel.fromJson({ taskExecution: taskExecutionJson(), taskCreatorBasicInfo: {} });
  // A missing key comes back as null, false or an empty list, as its codec says. The creator
  // becomes an object of nulls, not null itself.
  expect(task.toJson()).toEqual({
    appEntityID: null,
    taskExecution: taskExecutionJson(),
    taskCreatorBasicInfo: { name: null, idEntity: null, imageUrl: null, username: null },
    affectedEntitiesID: [],
    associatedEntitiesID: [],
    executed: false,
    succeded: false,
    executor: null,
    executionsData: [],
  });
});

test.each([
  ['without an occurrence', { taskExecution: undefined }],
  ['with an execution that has no comments', { executionsData: [{ succeded: true }] }],
  ['with a data content that is no JSON', { taskExecution: { ...taskExecutionJson(), dataContent: '{' } }],
])('a task %s is refused', (_, wrong) => {
  // `wrong` is spread last, so it replaces a valid value and the refusal can only come from that
  // change.
  const json = { taskExecution: taskExecutionJson(), taskCreatorBasicInfo: {}, ...wrong };
  expect(() => TaskModel.fromJson(json)).toThrow(TypeError);
});

test('the same medication task read twice is one task', () => {
  const parameters = [{ idTaskParameter: 1, defaultValue: '500 mg' }];
  expect(taskWith(parameters).equals(taskWith(parameters))).toBe(true);
  expect(taskWith(parameters).equals(taskWith([{ idTaskParameter: 1, defaultValue: '1 g' }]))).toBe(false);
});

test.each([
  ['500 mg', 'Paracetamol', 'tablet', 'Paracetamol - tablet, 500 mg'],
  ['500 mg', 'Paracetamol', null, 'Paracetamol, 500 mg'],
  [null, null, 'tablet', 'tablet'],
  ['500 mg', '', '', '500 mg'],
  [null, null, null, ''],
])('dosage %s, name %s and form %s are described as "%s"', (dosage, name, form, description) => {
  // The index gives the parameter ids: dosage 1, name 2, form 3, as in `MedicationParameter`. The
  // table's columns must keep this order.
  const task = taskWith(
    [dosage, name, form].map((defaultValue, i) => ({ idTaskParameter: i + 1, defaultValue })),
  );
  // Empty parts are dropped before each join: with no name and no form, "500 mg" gets no leading
  // comma.
  expect(task.getMedicationDescription()).toBe(description);
});

test('indications are optional', () => {
  expect(taskWith().getMedicationIndications()).toBe('');
  expect(taskWith([{ idTaskParameter: 4, defaultValue: 'with water' }]).getMedicationIndications()).toBe(
    'with water',
  );
});

test('a schedule leaves out what is not set', () => {
  const dates = new DateExecutionModel({ startTime: '08:00:00', startDate: '2026-03-07' });
  // `allDay` is optional and written as null, while an omittable field such as `endTime` loses its
  // key.
  expect(dates.toJson()).toEqual({ startTime: '08:00:00', startDate: '2026-03-07', allDay: null });
  expect(new ScheduleModel({}).toJson()).toEqual({});
  expect(new DefaultExecutionDateModel({}).toJson()).toEqual({});
});

test('a reminder keeps its data content as text, and its outcome must be known', () => {
  const json = {
    taskCreatorBasicInfo: { name: 'Ana', idEntity: 5, imageUrl: null, username: 'ana' },
    appEntityID: '5',
    taskInformation: {
      id: '31',
      groupKey: '',
      begin: '2026-03-07T08:00:00.000Z',
      end: '2026-03-07T09:00:00.000Z',
      title: 'Call the pharmacy',
      description: '',
      category: '',
      dataContent: dataContentText({ defaultExecutionDate: { notificationAlert: [{ value: 15 }] } }),
      registerAppUserID: '5',
    },
    executed: false,
    succeded: true,
  };
  const reminder = ReminderModel.fromJson(json);
  const { defaultExecutionDate } = reminder.taskInformation.dataContent;
  expect(defaultExecutionDate?.notificationAlert?.[0].value).toBe(15);
  // `dataContent` is compared as a string, so its text must come back the same, key order
  // included.
  expect(reminder.toJson()).toEqual(json);
  // Unlike a task's, a reminder's outcome has no default. The error names the server's key, not
  // the field `succeed`.
  expect(() => ReminderModel.fromJson({ ...json, succeded: null })).toThrow('ReminderModel.succeded');
});

import { addDays } from 'date-fns';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getIt } from '@/core/injection/get_it';
import { OfflineRepository } from '@/core/offline/offline.repository';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { remindersRepository } from '@/features/reminders/data/reminders.repository';
import { CreatedReminder } from '@/models/reminder.model';
import { DateExecutionModel, DefaultExecutionDateModel, ScheduleModel } from '@/models/schedule.model';
import type { TestPlatform } from '@/platform/testing/test_platform';
import { commonRepository } from './common.repository';

const demo = await demoPlatform();
let phone: TestPlatform;

beforeEach(async () => {
  phone = await signedInPhoneAt(demo, 'anna');
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
});

const today = new Date();
const dueToday = async () =>
  (await commonRepository.getRemindersAndTasksByDate('anna', { dateTime: today }))!;

test('tasks and reminders of a day or a period are told apart, without the cancelled ones', async () => {
  const { tasks, reminders } = await dueToday();
  expect(tasks.map((task) => task.taskExecution.title)).toContain('A walk');
  expect(reminders.map((reminder) => reminder.taskInformation.title)).toEqual(['Call the pharmacy']);

  const cancelled = { done: false, expired: false, username: 'marco', at: today.toISOString() };
  demo.data.completions.push({ ...cancelled, idTask: 813, periodIndex: 30, observations: '##CANCELED##' });
  const span = { startDate: today, endDate: addDays(today, 2) };
  const period = (await commonRepository.getRemindersAndTasksByDate('anna', span))!;
  expect(period.tasks.filter((task) => task.taskExecution.title === 'A walk')).toHaveLength(2);
  expect(period.reminders).toHaveLength(2);
});

test('what is due late in the evening is on the list of a server that counts its days elsewhere', async () => {
  const [here, there] = ['America/New_York', 'Europe/Lisbon'];
  vi.stubEnv('TZ', here);
  const { http } = phone;
  const send = http.send.bind(http);
  vi.spyOn(http, 'send').mockImplementation((request) => {
    vi.stubEnv('TZ', there);
    return send(request).finally(() => vi.stubEnv('TZ', here));
  });
  const dose = demo.data.tasks.find(({ title }) => title === 'Ramipril')!;
  demo.data.tasks.push({ ...dose, id: 899, repeats: 'single', firstBegin: new Date('2026-03-10T21:00') });
  const dateTime = new Date('2026-03-10T20:30');
  const plan = await commonRepository.getRemindersAndTasksByDate('anna', { dateTime });
  expect(plan?.tasks.map(({ taskExecution }) => taskExecution.id)).toContain(899);
});

test('without a network the list shows what was done since', async () => {
  const walk = (await dueToday()).tasks.find((task) => task.taskExecution.title === 'A walk')!;
  expect(walk.executed).toBe(false);
  phone.setNetwork('none');
  const outcome = { idTask: '813', periodIndex: '30', done: 'true', expired: 'false', observations: 'sunny' };
  await getIt(OfflineRepository).setCachedTask(outcome, 'anna');
  const since = (await dueToday()).tasks.find((task) => task.taskExecution.title === 'A walk');
  expect(since).toMatchObject({ executed: true, succeded: true, executionsData: [{ comments: 'sunny' }] });
});

test('a reminder is made, changed and taken away', async () => {
  const dateExecution = new DateExecutionModel({ startDate: '2026-05-04', startTime: '09:30:00' });
  const defaultExecutionDate = new DefaultExecutionDateModel({
    schedule: new ScheduleModel({ dateExecution }),
  });
  const reminder = new CreatedReminder({ title: 'Flu & cold: tea', defaultExecutionDate });
  expect(await remindersRepository.createReminder(reminder)).toBe(true);
  const kept = demo.data.reminders.at(-1)!;
  expect(kept).toMatchObject({ title: 'Flu & cold: tea', username: 'anna' });

  const changes = {
    title: 'Tea',
    description: null,
    defaultExecutionDate: JSON.stringify(defaultExecutionDate),
  };
  expect(await remindersRepository.editReminder({ id: String(kept.id), ...changes })).toBe(true);
  expect(kept.title).toBe('Tea');
  expect(await remindersRepository.deleteReminder(String(kept.id))).toBe(true);
  expect(demo.data.reminders).not.toContain(kept);
  expect(await remindersRepository.deleteReminder(String(kept.id))).toBe(false);
});

import { addMinutes, subDays, subMinutes } from 'date-fns';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DatabaseHelper } from '@/core/data/database_helper';
import { ViewState } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { sessionLifecycle } from '@/core/listeners/lifecycle.listener';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, obtainCredentials, signedInPhoneAt } from '@/core/testing/demo_session';
import { HealthPreferencesModel } from '@/models/user_preferences.model';
import type { TestPlatform } from '@/platform/testing/test_platform';
import * as Utils from '@/utils/utils';
import { ActivityModel } from '../data/activity.model';
import { ActivityType } from '../data/activity_type.enum';
import { ActivitiesController } from './activities.controller';
import { endActivityWithPatient } from './activity_in_progress';
import { AddActivitiesController } from './add_activities.controller';

const demo = await demoPlatform();
let phone: TestPlatform;
let agrees = true;

beforeEach(async () => {
  await DatabaseHelper.closeDatabase();
  phone = await signedInPhoneAt(demo, 'anna');
  sessionManager.healthPreferences = new HealthPreferencesModel({ googleFitSync: true });
});

afterEach(() => void vi.unstubAllEnvs());

/** Something that Google Fit has recorded. */
function exercise(kind: string, minutes: number, end: Date) {
  const [start_time, end_time] = [subMinutes(end, minutes).getTime(), end.getTime()];
  phone.googleFit.activities.push({
    activity_type: kind,
    start_time,
    end_time,
    duration: end_time - start_time,
  });
}

async function openScreen() {
  const controller = new AddActivitiesController({ explainHealthStore: async () => agrees });
  await controller.until(() => controller.viewState !== ViewState.busy);
  return controller;
}

const kindsOf = ({ activities }: { activities: readonly ActivityModel[] }) =>
  activities.map(({ activityType }) => activityType);

test.each([
  ['nothing yet', {}, ['SWIMMING', 'WALKING']],
  ['only measurements', { measurements: new Date() }, ['SWIMMING', 'WALKING']],
  ['something two days ago', { activities: subDays(new Date(), 2) }, ['WALKING']],
  ['something ten days ago', { activities: subDays(new Date(), 10) }, ['SWIMMING', 'WALKING']],
  ['something just now, by a clock that is ahead', { activities: addMinutes(new Date(), 3) }, ['WALKING']],
])('of a server that received %s, what it lacks is offered', async (_, lastUploads, offered) => {
  demo.data.account('anna')!.lastUploads = lastUploads;
  exercise('ROWING', 30, subDays(new Date(), 9));
  exercise('SWIMMING', 30, subDays(new Date(), 4));
  exercise('WALKING', 30, subMinutes(new Date(), 20));
  // Not what this list is for, and a record that makes no sense.
  exercise('SLEEP', 400, subMinutes(new Date(), 90));
  exercise('RUNNING', -5, subMinutes(new Date(), 90));
  expect(kindsOf(await openScreen())).toEqual(offered);
});

/** What the server has received. */
const arrived = () =>
  demo.data.recordedActivities
    .filter(({ startDate }) => new Date(startDate) > subDays(new Date(), 7))
    .map(({ type }) => type);

test('what is ticked arrives, and stands among what was sent', async () => {
  for (const kind of ['WALKING', 'YOGA', 'INDOOR_SKATING']) exercise(kind, 20, subMinutes(new Date(), 5));
  const controller = await openScreen();
  controller.toggleShouldSendActivity(controller.activities[1]!);
  await controller.getActivities();
  expect(controller.numOfActivitiesToSend).toBe(2);

  demo.faults.add({ path: '/rest/Mobile/Mhr/Activities', status: 500, times: 1 });
  expect(await controller.sendSelectedActivities()).toBe(false);
  expect(controller.numOfActivitiesToSend).toBe(2);
  expect(await controller.sendSelectedActivities()).toBe(true);
  expect(arrived()).toEqual(['WALKING', 'INDOOR_SKATING']);

  const sent = getIt(ActivitiesController);
  await sent.getActivities();
  expect(sent.activities.map(({ activityType, minutes }) => [activityType, minutes])).toEqual([
    ['WALKING', 20],
    ['INDOOR_SKATING', 20],
  ]);
});

test('what has arrived without an answer is not sent again', async () => {
  exercise('WALKING', 20, subMinutes(new Date(), 5));
  const controller = await openScreen();
  demo.faults.add({ path: '/rest/Mobile/Mhr/Activities', drop: 'after', times: 1 });
  expect(await controller.sendSelectedActivities()).toBe(true);
  expect([arrived(), controller.canSend]).toEqual([['WALKING'], false]);
});

test('what a watch hands over late is offered, and neither what another phone has sent nor what nobody wanted', async () => {
  exercise('WALKING', 20, subMinutes(new Date(), 95));
  exercise('YOGA', 20, subMinutes(new Date(), 65));
  const controller = await openScreen();
  controller.toggleShouldSendActivity(controller.activities[1]!);
  expect(await controller.sendSelectedActivities()).toBe(true);
  expect(kindsOf(await openScreen())).toEqual([]);

  exercise('ROWING', 20, subMinutes(new Date(), 35));
  exercise('SWIMMING', 20, subMinutes(new Date(), 5));
  const [startDate, endDate] = [25, 5].map((minutes) =>
    Utils.toLocalIsoString(subMinutes(new Date(), minutes)),
  );
  demo.data.recordedActivities.push({ username: 'anna', type: 'SWIMMING', startDate, endDate });
  expect(kindsOf(await openScreen())).toEqual(['ROWING']);
  // The server writes the time of the phone, which has travelled since.
  vi.stubEnv('TZ', 'Asia/Tokyo');
  expect(kindsOf(await openScreen())).not.toContain('WALKING');
});

test('nothing can be sent while it is not known what is new, or not allowed', async () => {
  demo.faults.add({ path: '/rest/Mobile/Mhr/GoogleFit/LastUpdate', status: 500, times: 1 });
  exercise('WALKING', 20, subMinutes(new Date(), 5));
  const controller = await openScreen();
  await controller.startActivity(ActivityType.YOGA);
  await controller.stopActivity();
  expect([controller.viewState, controller.canSend]).toEqual([ViewState.error, false]);
  await controller.getActivities();
  expect([kindsOf(controller), controller.canSend]).toEqual([['WALKING', 'YOGA'], true]);

  Object.assign(phone.googleFit, { isAccessible: false, answer: 'no' });
  await controller.getActivities();
  expect([controller.hasPermissions, controller.canSend]).toEqual([false, false]);
});

test('an exercise that is being recorded can be ended later, and is not lost when others are sent meanwhile', async () => {
  const first = await openScreen();
  expect(await first.startActivity(ActivityType.HIKING)).toBe(true);
  first.dispose();
  phone.googleFit.liveActivity!.startedAt -= 90 * 60_000;
  demo.data.account('anna')!.lastUploads = { activities: subMinutes(new Date(), 30) };

  const second = await openScreen();
  expect(second.activityInProgressType).toBe('HIKING');
  expect(await second.stopActivity()).toBe(true);
  expect(second.activities.map(({ minutes }) => minutes)).toEqual([90]);
  expect(second.activityInProgressType).toBeUndefined();
  expect(await second.stopActivity()).toBe(false);
  expect(kindsOf(await openScreen())).toEqual(['HIKING']);
});

test("what Google Fit holds is offered to the phone's next person only if they say that it is theirs", async () => {
  exercise('WALKING', 20, subMinutes(new Date(), 5));
  expect(kindsOf(await openScreen())).toEqual(['WALKING']);
  await sessionManager.logOut();
  await obtainCredentials('oscar');
  sessionManager.healthPreferences = new HealthPreferencesModel({ googleFitSync: true });
  agrees = false;
  const refused = await openScreen();
  expect(refused).toMatchObject({ hasPermissions: false, activities: [] });
  expect(await refused.startActivity(ActivityType.YOGA)).toBe(false);
  expect(phone.googleFit.liveActivity).toBeNull();
  agrees = true;
  expect(kindsOf(await openScreen())).toEqual(['WALKING']);
});

test('what is being recorded ends when its patient acts as a carer', async () => {
  const stop = endActivityWithPatient();
  const controller = await openScreen();
  await controller.startActivity(ActivityType.HIKING);
  await sessionManager.switchProfile('FML', 7);
  await expect.poll(() => controller.activityInProgressType).toBeUndefined();
  stop();
  expect(phone.googleFit).toMatchObject({ liveActivity: null, activities: [{ activity_type: 'HIKING' }] });
});

test('whoever comes back to the application finds what they have done meanwhile', async () => {
  const controller = await openScreen();
  exercise('WALKING', 20, new Date());
  sessionLifecycle.add('resumed');
  await expect.poll(() => kindsOf(controller)).toEqual(['WALKING']);
});

test('a kind that only the server knows, and a duration in a unit that nobody knows, hide nothing', () => {
  const sent = {
    type: 'MOON_WALK',
    startDate: '2026-05-03T07:08:09',
    endDate: '2026-05-03T07:50:00',
    duration: 42,
  };
  expect(ActivityModel.fromJson(sent)).toMatchObject({ activityType: 'OTHER', minutes: 41 });
});

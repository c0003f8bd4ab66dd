import { expect, test } from 'vitest';
import { ViewState } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { platform } from '@/platform/platform';
import { BadgeResponseModel, ProgressiveBadge } from '../data/badge.model';
import { RewardsRepository } from '../data/rewards.repository';
import { getLevel, getPercentage, getProgressFraction } from './badge_progress';
import { RewardsController } from './rewards.controller';

const demo = await demoPlatform();

async function signIn(username: string) {
  await signedInPhoneAt(demo, username);
  const { remoteConfig } = platform;
  const address = JSON.stringify(demo.url);
  platform.remoteConfig = {
    fetchAndActivate: (limits) => remoteConfig.fetchAndActivate(limits),
    get: (key) => (key === 'gamificationBaseUrl' ? address : remoteConfig.get(key)),
  };
}

const coins = '*/coin-management/*';
const catalogue = '*/catalog/*';

test('a patient’s rewards are loaded without the access token, and nobody else sees them', async () => {
  await signIn('anna');
  const controller = new RewardsController(getIt(RewardsRepository));
  await controller.load();
  expect(controller.viewState).toBe(ViewState.idle);
  expect(controller.coins).toBe(325);
  expect(controller.progressiveBadges).toHaveLength(3);
  expect(controller.taskBadges.map(({ baseline }) => baseline?.badgeName)).toEqual([
    ...['Measurements', 'Medication', 'Talks', 'Exercises'],
  ]);
  expect(demo.refusals).toEqual([]);

  const late = controller.load();
  await sessionManager.logOut();
  await late;
  expect([controller.coins, controller.progressiveBadges]).toEqual([null, null]);
  controller.dispose();
});

test('what can’t be loaded is no zero, and what is known stays', async () => {
  await signIn('anna');
  const controller = new RewardsController(getIt(RewardsRepository));
  demo.faults.add({ path: coins, status: 204, times: 1 });
  await controller.load();
  expect([controller.viewState, controller.coins]).toEqual([ViewState.error, null]);
  expect(controller.progressiveBadges).toHaveLength(3);

  demo.faults.add({ path: catalogue, status: 500, times: 1 });
  await controller.load();
  expect([controller.viewState, controller.coins]).toEqual([ViewState.error, 325]);
  expect(controller.progressiveBadges).toHaveLength(3);
  controller.dispose();
});

test('the catalogue is written as it was read, and a flag that is no text spoils it', () => {
  const json = {
    progressiveBadges: [],
    taskBadges: { mpe: {}, medication: { hidden: { weekly: [] } }, others: { a: 1 } },
  };
  expect(JSON.stringify(BadgeResponseModel.fromJson(json))).toBe(
    '{"progressiveBadges":[],"taskBadges":{"medication":{"hidden":{"weekly":[]}},"mpe":{},"others":{}}}',
  );
  const broken = { progressiveBadges: [{ isOwned: true }] };
  expect(() => BadgeResponseModel.fromJson(broken)).toThrow('isOwned');
});

const owned = { level: 1, isOwned: 'true', completionsMade: '4', completionsNeeded: '4' };
const next = { level: 2, isOwned: 'false', completionsMade: '1', completionsNeeded: '5' };
test.each([
  [{ isOwned: 'false', completionsMade: '3', completionsNeeded: '4', levels: [next] }, 75, '3 / 4', '0'],
  [{ isOwned: 'true', levels: [owned, next] }, 20, '1 / 5', '2'],
  [{ levels: [owned, next] }, 20, '1 / 5', '2'],
  [{ isOwned: 'true', levels: [owned] }, 100, '4 / 4', '1'],
  [{ isOwned: 'true' }, 100, '0 / 0', '0'],
  [{ isOwned: 'false', completionsNeeded: '0' }, 0, '0 / 0', '0'],
])('%j stands at %d, %s, level %s', (json, percentage, fraction, level) => {
  const badge = ProgressiveBadge.fromJson(json);
  expect([getPercentage(badge), getProgressFraction(badge), getLevel(badge)]).toEqual([
    percentage,
    fraction,
    level,
  ]);
});

/*
 * Answers with a person's coins and badges and serves the badge pictures. Coins and badges both
 * derive from the one number that tasksDone finds for an entity, so they always agree with each
 * other.
 */
import type { PlatformData } from '../data/platform_data';
import { badgeCatalogue, badgeImages } from '../data/rewards';
import { drawing } from './images.routes';
import { Refusal } from './refusal';
import { open, type Route } from './route';
import { oneOf } from './shapes';

const base = '/gamification/api';
const fields = { isMobileAppRequest: oneOf('true') };

/**
 * An unknown entity is refused, but an account without rewardedTasks counts as 0. Three tasks make
 * 3 * 65 = 195 coins.
 */
function tasksDone(data: PlatformData, idEntity: number) {
  const account = data.accounts.find((each) => each.idEntity === idEntity);
  if (!account) throw new Refusal(404, `there are no rewards for the entity ${idEntity}`);
  return account.person.traits.rewardedTasks ?? 0;
}

/** The pictures open for everybody, with a token or without. */
const images = Object.entries(badgeImages).map(
  ([name, sign], position): Route => ({
    method: 'GET',
    path: `${base}/badge-management/${name}`,
    // The second argument follows the order of badgeImages, 2 for the first and 3 for the next, so
    // reordering the entries changes what drawing receives.
    answer: () => drawing(sign, position + 2),
  }),
);

/** A server of its own in truth. It takes no access token. */
export const rewardsRoutes: readonly Route[] = [
  open('GET', `${base}/coin-management/:id`, fields, ({ data, id }) => tasksDone(data, id) * 65),
  open('GET', `${base}/badge-management/list/catalog/:id`, fields, ({ data, id }) =>
    badgeCatalogue(tasksDone(data, id)),
  ),
  ...images,
];

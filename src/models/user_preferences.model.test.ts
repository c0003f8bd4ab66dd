/*
 * Reads preferences under the server's group numbers, "5" for health and "6" for features, and
 * compares each group with its defaults plus the changes expected.
 */
import { expect, test } from 'vitest';
import { UserPreferencesModel } from './user_preferences.model';

const { blank } = UserPreferencesModel;

// In the last row `locked` is readable, yet it is lost with the wrong switch beside it: a group
// falls back as a whole.
test.each([
  ['nothing at all', {}, {}, {}],
  ['one switch', { 6: { locked: true } }, {}, { locked: true }],
  [
    'a text in place of a group',
    { 5: 'on', 6: { nutritionPreferenceSync: true } },
    {},
    { nutritionPreferenceSync: true },
  ],
  [
    'a text in place of a switch',
    { 5: { googleFitSync: true }, 6: { locked: true, nutritionPreferenceSync: 'true' } },
    { googleFitSync: true },
    {},
  ],
])('%s leaves the defaults in place of what cannot be read', (_, json, health, features) => {
  const { healthPreferences, featurePreferences } = UserPreferencesModel.fromJson(json);
  expect(healthPreferences).toEqual(blank.healthPreferences.copyWith(health));
  expect(featurePreferences).toEqual(blank.featurePreferences.copyWith(features));
});

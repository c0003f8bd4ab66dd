/*
 * Keeps two groups of preferences on the account and sends both in one object, under the keys 5
 * and 6 that also end the paths for writing them. A write replaces its whole group: the shapes
 * demand every key and refuse unknown ones, so there is nothing to merge with the old values.
 */
import { Refusal } from './refusal';
import { signedIn } from './route';
import { bool, json, object } from './shapes';

const healthGroup = object({ googleFitSync: bool, healthConnectSync: bool });
const featureGroup = object({
  locked: bool,
  surveyPreferenceSync: bool,
  helpVideosPreferenceSync: bool,
  ocrCapturePreferenceSync: bool,
  nutritionPreferenceSync: bool,
  passiveModePreferenceSync: bool,
  gamificationPreferenceSync: bool,
});

export const preferencesRoutes = [
  signedIn(
    'GET',
    '/rest/Mobile/Preferences',
    {},
    // The platform sends this object as a plain text.
    ({ account }) =>
      new Response(JSON.stringify({ 5: account.healthPreferences, 6: account.featurePreferences }), {
        headers: { 'content-type': 'text/plain;charset=utf-8' },
      }),
  ),
  signedIn(
    'POST',
    '/rest/Mobile/Preferences/5',
    { entityPreferencesValue: json(healthGroup) },
    ({ account, fields }) => {
      account.healthPreferences = fields.entityPreferencesValue;
    },
  ),
  signedIn(
    'POST',
    '/rest/Mobile/Preferences/6',
    { entityPreferencesValue: json(featureGroup) },
    ({ account, fields: { entityPreferencesValue: wanted } }) => {
      // The lock is read from the stored group and not from the request, so sending locked false
      // does not lift it. The second check keeps this route from ever storing a locked group.
      const { locked } = account.featurePreferences;
      if (locked) throw new Refusal(403, `the features of ${account.username} are locked`);
      if (wanted.locked) throw new Refusal(400, 'nobody locks their own features');
      account.featurePreferences = wanted;
    },
  ),
];

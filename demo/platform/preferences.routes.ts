import { signedIn } from './route';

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
];

import { consentRoutes } from './consent.routes';
import { passwordRoutes } from './password.routes';
import { preferencesRoutes } from './preferences.routes';
import { profileRoutes } from './profile.routes';
import type { Route } from './route';
import { signInRoutes } from './sign_in.routes';
import { tasksRoutes } from './tasks.routes';

const captchaPage: Route = {
  method: 'GET',
  path: '/Captcha.jsp',
  answer: (_, { captchas }) =>
    new Response(captchas.page(), { headers: { 'content-type': 'text/html;charset=utf-8' } }),
};

/** Everything that the platform answers. */
export const routes: readonly Route[] = [
  ...signInRoutes,
  captchaPage,
  ...consentRoutes,
  ...passwordRoutes,
  ...profileRoutes,
  ...preferencesRoutes,
  ...tasksRoutes,
];

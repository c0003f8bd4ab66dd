/*
 * Gathers the routes of the feature modules into one flat list and adds the two captcha pages.
 * Checks of token, profile and fields already sit inside the answer of each route whose builder
 * makes them, so the list adds none of its own. The spreads copy the entries once, when the module
 * loads, so a route pushed later into a module's array would not show up here. A new module
 * likewise has to be spread into the list to take part.
 */
import { activitiesRoutes } from './activities.routes';
import type { Captchas } from './captcha';
import { clinicalRecordRoutes } from './clinical_record.routes';
import { consentRoutes } from './consent.routes';
import { contactsRoutes } from './contacts.routes';
import { devicesRoutes } from './devices.routes';
import { helpVideosRoutes } from './help_videos.routes';
import { imagesRoutes } from './images.routes';
import { measurementsRoutes } from './measurements.routes';
import { notesRoutes } from './notes.routes';
import { notificationsRoutes } from './notifications.routes';
import { nutritionRoutes } from './nutrition.routes';
import { passwordRoutes } from './password.routes';
import { patientsRoutes } from './patients.routes';
import { preferencesRoutes } from './preferences.routes';
import { privacyPages } from './privacy_pages';
import { profileRoutes } from './profile.routes';
import { remindersRoutes } from './reminders.routes';
import { reportsRoutes } from './reports.routes';
import { rewardsRoutes } from './rewards.routes';
import type { Route } from './route';
import { signInRoutes } from './sign_in.routes';
import { surveysRoutes } from './surveys.routes';
import { taskPlanningRoutes } from './task_planning.routes';
import { tasksRoutes } from './tasks.routes';
import { uploadRoutes } from './upload.routes';
import { whereaboutsRoutes } from './whereabouts.routes';

/**
 * Makes a route that reads neither token nor fields. It takes a function and not finished HTML
 * because the captchas belong to the instance, which is known only when a request is answered; the
 * page is therefore built anew each time.
 */
const page = (path: string, html: (captchas: Captchas) => string): Route => ({
  method: 'GET',
  path,
  answer: (_, { captchas }) =>
    new Response(html(captchas), { headers: { 'content-type': 'text/html;charset=utf-8' } }),
});

/** Everything that the platform answers. */
export const routes: readonly Route[] = [
  ...signInRoutes,
  page('/Captcha.jsp', (captchas) => captchas.page()),
  page('/CaptchaService.html', (captchas) => captchas.servicePage()),
  ...privacyPages,
  ...consentRoutes,
  ...passwordRoutes,
  ...profileRoutes,
  ...preferencesRoutes,
  ...tasksRoutes,
  ...taskPlanningRoutes,
  ...remindersRoutes,
  ...reportsRoutes,
  ...notificationsRoutes,
  ...patientsRoutes,
  ...measurementsRoutes,
  ...uploadRoutes,
  ...activitiesRoutes,
  ...surveysRoutes,
  ...clinicalRecordRoutes,
  ...notesRoutes,
  ...helpVideosRoutes,
  ...rewardsRoutes,
  ...devicesRoutes,
  ...nutritionRoutes,
  ...imagesRoutes,
  ...contactsRoutes,
  ...whereaboutsRoutes,
];

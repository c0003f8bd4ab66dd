import { expect, test } from 'vitest';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { rememberPerson } from './remember_person';
import { sessionManager } from './session_manager';

const demo = await demoPlatform();

test('whoever signs in at another server with the same name is somebody else', async () => {
  await signedInPhoneAt(demo, 'anna');
  const person = rememberPerson();
  await sessionManager.logOut();
  expect([person.isSignedIn(), person.isReplaced()]).toEqual([false, false]);
  await ConfigHolder.updateApiUrl(demo.secondUrl, { withVerification: false });
  sessionManager.credentials = sessionManager.credentials.copyWith({ username: 'anna' });
  expect([person.isSignedIn(), person.isReplaced()]).toEqual([false, true]);
});

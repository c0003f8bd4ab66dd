/*
 * Starts the intent, link and lifecycle listeners on a test phone and checks what reaches the
 * session, the configuration and the log. Each test gets a phone from signedInPhoneAt; most then
 * call launch, which restarts it with a link or an intent and initializes configuration and
 * session before the listener starts. The session manager is shared, so tests that log in or leave
 * its partner flag set undo that at their end.
 */
import { beforeEach, expect, test } from 'vitest';
import type { QuorlAuthenticationParams } from '@/models/quorl_authentication_params.model';
import { installPlatform } from '@/platform/platform';
import type { Launch, TestPlatform } from '@/platform/testing/test_platform';
import { ConfigHolder } from '../configuration/config_holder';
import { translator } from '../localization/translator';
import { sessionManager } from '../session/session_manager';
import { demoPlatform, signedInPhoneAt } from '../testing/demo_session';
import { startIntentListener } from './intent.listener';
import { sessionLifecycle, startLifecycleListener } from './lifecycle.listener';
import { linkedInstances, startLinkListener } from './link.listener';

const demo = await demoPlatform();
let phone: TestPlatform;

beforeEach(async () => {
  phone = await signedInPhoneAt(demo, 'anna');
  phone.surroundings.remoteConfig.instances = JSON.stringify([
    { name: 'One', url: demo.url },
    { name: 'Two', url: demo.secondUrl },
  ]);
});

/** Anna's credentials are stored; something starts the application on her phone. */
async function launch(by: Launch) {
  // The restarted phone replaces the earlier one in the variable, so that openLink and log reach
  // the one that is installed.
  phone = phone.restart(by);
  installPlatform(phone);
  await ConfigHolder.initialize();
  await sessionManager.init();
}

const log = () => phone.logFile.readAll();

test('a link chooses the server; the session of another stays behind', async () => {
  const linked: string[] = [];
  const stop = linkedInstances.listen(({ name }) => linked.push(name));
  await launch({ link: demo.secondUrl });
  await startLinkListener();
  expect(ConfigHolder.apiUrl).toBe(demo.secondUrl);
  expect(sessionManager.credentials.accessToken).toBe('');

  // This link matches by name, the initial one matched by URL.
  phone.openLink('One');
  // The instance is announced only after selectServer has finished, so the new URL can be checked
  // right after this wait.
  await expect.poll(() => linked).toEqual(['Two', 'One']);
  expect(ConfigHolder.apiUrl).toBe(demo.url);
  expect(sessionManager.credentials.username).toBe('anna');
  stop();
});

test('a link changes nothing when no server has it, or while somebody is signed in', async () => {
  // Links are compared whole: with the added slash this one equals neither a name nor a URL.
  await launch({ link: `${demo.secondUrl}/` });
  await startLinkListener();
  expect(ConfigHolder.apiUrl).toBe(demo.url);
  expect(await log()).toContain(`Initial link: ${demo.secondUrl}/`);

  sessionManager.logIn();
  phone.openLink('Two');
  // The listener logs a link before it asks whether somebody is signed in. Once the line is there,
  // the link has arrived and was passed over.
  await expect.poll(log).toContain('On link: Two');
  expect(ConfigHolder.apiUrl).toBe(demo.url);
  await sessionManager.logOut();
});

const login = { userId: 'anna', userPwd: 'her-own-secret', instanceName: 'One', language: 'pt-PT' };

test('the partner’s login opens in its language and is never logged', async () => {
  const opened: QuorlAuthenticationParams[] = [];
  await launch({ intent: { action: 'QUORLLIFE_AUTHENTICATION', extras: login } });
  await startIntentListener((parameters) => opened.push(parameters));
  expect(opened).toMatchObject([login]);
  expect(sessionManager.openedFromPartnerIntent).toBe(true);
  expect(translator.currentLanguage).toBe('pt');
  // The template calls toString on the parameters, so their text form is checked for the password
  // along with the log.
  expect(`${opened[0]}${await log()}`).not.toContain(login.userPwd);
  sessionManager.openedFromPartnerIntent = false;
});

// The first two carry the partner's action, so the flag is set and has to be taken back when
// reading them fails. The third is turned away before that.
test.each([
  ['lacks a text', { action: 'QUORLLIFE_AUTHENTICATION', extras: { ...login, userId: undefined } }],
  ['has no extras', { action: 'QUORLLIFE_AUTHENTICATION', extras: null }],
  ['wants something else', { action: 'VIEW', extras: login }],
])('an intent that %s lets the application start as usual', async (_, intent) => {
  const opened: unknown[] = [];
  await launch({ intent });
  await startIntentListener((parameters) => opened.push(parameters));
  expect(opened).toEqual([]);
  expect(sessionManager.openedFromPartnerIntent).toBe(false);
  expect(await log()).not.toContain(login.userPwd);
});

test('calls and contacts follow the application of a signed-in person only', async () => {
  const changes: string[] = [];
  const stops = [sessionLifecycle.listen((state) => changes.push(state)), startLifecycleListener()];
  const leaveAndReturn = async () => {
    for (const state of ['inactive', 'hidden', 'paused', 'resumed'] as const) phone.setLifecycle(state);
    // The dot matches no line break and the last sign is the end of the log, so these must be its
    // last two lines, one right after the other.
    await expect.poll(log).toMatch(/AppLifecycleState\.paused\n.*AppLifecycleState\.resumed\n$/);
  };
  // While logged out, the states are logged but not passed on.
  await leaveAndReturn();
  expect(changes).toEqual([]);
  sessionManager.logIn();
  await leaveAndReturn();
  await expect.poll(() => changes).toEqual(['paused', 'resumed']);
  await sessionManager.logOut();
  for (const stop of stops) stop();
});

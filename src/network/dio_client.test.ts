/*
 * Runs the client against a demo platform that records what it receives and can expire tokens,
 * refuse a refresh or drop and delay answers. The tests follow a request through refusal, token
 * refresh and repetition, and check that a change of person in between stops it. Others cover
 * stored answers, certificate fingerprints, the time zone and where the token is sent. The
 * platform is shared by the tests, while each one signs in on a new phone.
 */
import { beforeEach, expect, test } from 'vitest';
import { SessionState, sessionManager } from '@/core/session/session_manager';
import { demoPlatform, obtainCredentials, signedInPhoneAt } from '@/core/testing/demo_session';
import type { TestPlatform } from '@/platform/testing/test_platform';
import { pause } from '@/utils/waiting';
import { dioClient } from './dio_client';

const preferencesPath = '/rest/Mobile/Preferences';
const isRefresh = ({ path }: { path: string }) => path.endsWith('/Token/Refresh');

const demo = await demoPlatform();
let phone: TestPlatform;
beforeEach(async () => {
  phone = await signedInPhoneAt(demo, 'anna');
  sessionManager.logIn();
  // Signing in sends requests too. The list is emptied here so that the counts below cover only
  // what a test sends itself.
  demo.received.length = 0;
});

test('requests refused together share one new token, and all succeed', async () => {
  demo.expireTokens();
  const answers = await Promise.all([1, 2, 3].map(() => dioClient.get(preferencesPath)));
  expect(answers.map(({ statusCode }) => statusCode)).toEqual([200, 200, 200]);
  // Three refusals must wait for the same refresh; one refresh for each request would show up here
  // as three.
  expect(demo.received.filter(isRefresh)).toHaveLength(1);
});

test('the server’s refusal of a new token ends the session once', async () => {
  const ends: unknown[] = [];
  const stop = sessionManager.sessionEnded.listen(() => ends.push(1));
  demo.expireTokens();
  demo.refuseRefresh();
  const answers = await Promise.all([1, 2].map(() => dioClient.get(preferencesPath)));
  expect(answers.map(({ statusCode }) => statusCode)).toEqual([401, 401]);
  expect(sessionManager.sessionState).toBe(SessionState.loggedOut);
  expect(sessionManager.credentials.accessToken).toBeNull();
  expect(ends).toHaveLength(1);
  stop();
});

test('a refresh that gets no answer fails the request and leaves the session', async () => {
  demo.expireTokens();
  demo.faults.add({ path: '*/Token/Refresh', drop: 'before' });
  // A dropped refresh says nothing about the session's validity, so the caller gets the original
  // 401 and the person stays signed in. Once answers arrive again, the next request refreshes and
  // succeeds.
  expect((await dioClient.get(preferencesPath)).statusCode).toBe(401);
  expect(sessionManager.sessionState).toBe(SessionState.loggedIn);
  demo.faults.clear();
  expect((await dioClient.get(preferencesPath)).statusCode).toBe(200);
});

test('nothing is sent again in the name of the next person', async () => {
  demo.expireTokens();
  demo.faults.add({ path: '*/Token/Refresh', delayMs: 150 });
  const late = dioClient.post('/rest/WsDataManager/Consent');
  // The sign-out must fall while the refresh is under way, so the test waits until the platform
  // has received it. The delay of 150 ms keeps it open.
  await expect.poll(() => demo.received.some(isRefresh)).toBe(true);
  await sessionManager.logOut({ isForced: true });
  await obtainCredentials('marco');
  const { accessToken } = sessionManager.credentials;
  expect((await late).statusCode).toBe(401);
  // The refresh begun for the first person must not overwrite the token of the second.
  expect(sessionManager.credentials.accessToken).toBe(accessToken);
  // The one entry is the first attempt, which was refused; a second would have carried the next
  // person's token.
  expect(demo.received.filter(({ path }) => path.endsWith('/Consent'))).toHaveLength(1);
});

test('what still waits to be sent does not leave in the name of the next person', async () => {
  // Slow settings hold the request back before it is sent, which leaves time to change the person.
  phone.remoteConfig.fetchAndActivate = () => pause(200);
  const late = dioClient.post('/rest/WsDataManager/Consent');
  await sessionManager.logOut({ isForced: true });
  await obtainCredentials('marco');
  // -1 stands for a request that got no answer from a server, unlike the 401 above.
  expect((await late).statusCode).toBe(-1);
  expect(demo.received.filter(({ path }) => path.endsWith('/Consent'))).toEqual([]);
});

test('without a network the last answer returns, until the person signs out', async () => {
  const { data } = await dioClient.get(preferencesPath);
  phone.setNetwork('none');
  // The stored answer is marked by 304 and carries the same data as the one before. Signing out
  // removes it, so the next person can't be shown it.
  expect(await dioClient.get(preferencesPath)).toMatchObject({ statusCode: 304, data });
  await sessionManager.logOut({ isForced: true });
  expect(await dioClient.get(preferencesPath)).toMatchObject({ statusCode: -1, data: null });
});

test('a phone that started without a network checks the certificate once the operator’s settings are there', async () => {
  const pinned: unknown[] = [];
  const { http } = phone;
  phone.http = {
    send: (request) => {
      pinned.push(request.fingerprints);
      return http.send(request);
    },
  };
  await dioClient.get(preferencesPath);
  phone.remoteConfig.get = (key) => (key === 'allowedSHAFingerprints' ? '["AA:BB"]' : undefined);
  await dioClient.get(preferencesPath);
  // The fingerprints are looked up for each request: none on the first, then the list parsed from
  // the settings' text.
  expect(pinned).toEqual([[], ['AA:BB']]);
});

test('whoever has travelled since the start sends the time zone of where they are', async () => {
  phone.surroundings.timeZone = 'America/New_York';
  await dioClient.get(preferencesPath);
  expect(demo.received.at(-1)?.fields.timezone).toBe('America/New_York');
});

test('the token goes to the server platform alone', async () => {
  const sent: Record<string, string | undefined> = {};
  phone.http = {
    send: async ({ url, headers }) => {
      sent[new URL(url).host] = headers.authorization;
      return { status: 200, headers: {}, body: new Uint8Array() };
    },
  };
  const own = new URL(demo.url).host;
  await dioClient.get('/rest/Mobile/Preferences');
  await dioClient.get('https://logos.example/rosewood.png');
  // A path that a server's text has turned into another address.
  await dioClient.get('//elsewhere.example/photo');
  expect(sent[own]).toMatch(/^Bearer /i);
  expect(sent['logos.example']).toBeUndefined();
  // A host is entered even when it gets no token, so the keys show every host contacted. The path
  // starting with two slashes must not reach the host it names.
  expect(Object.keys(sent)).toEqual([own, 'logos.example']);
});

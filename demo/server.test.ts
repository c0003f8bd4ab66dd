/*
 * Runs the demo platform on a free port and talks to it as a client would, over HTTP and
 * WebSocket, while faults, expiry and the recorded requests are reached through the platform
 * object. One server serves all tests, and its state is renewed before each, so a test signs in
 * for itself and can count records from zero. The small helpers build valid requests; a test then
 * spoils one part and looks at the status, the reason, and what was stored.
 */
import { createHash } from 'node:crypto';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { type DemoPlatform, people, startDemoPlatform } from './server';

let platform: DemoPlatform;
const lines: string[] = [];

// The log function replaces the console, so each refusal line lands in an array that the tests can
// read.
beforeAll(async () => {
  platform = await startDemoPlatform({ port: 0, log: (line) => lines.push(line) });
});
// The reset builds new instances, which makes tokens from an earlier test unknown. The array is
// emptied in place because the log function keeps writing to this same one.
beforeEach(() => {
  platform.reset();
  lines.length = 0;
});
afterAll(() => platform.stop());

type Fields = Record<string, string>;

/**
 * Passwords travel as a hex digest, so the tests look for the digest, not the plain word, when
 * they search for leaks.
 */
const sha256 = (text: string) => createHash('sha256').update(text).digest('hex');
const session = { profile: 'USR', idInstitution: '[12]', language: 'en', timezone: 'Europe/Lisbon' };

const tokenForm = (username: string, password = 'sunflower') => ({
  username,
  password: sha256(password),
  manufacturer: 'Acorn',
  model: 'One',
  androidVersion: '14',
  serial: '-',
  language: 'en',
});

/**
 * A URLSearchParams body makes fetch set the form content type by itself.
 */
const post = (path: string, fields: Fields, headers = {}, base = platform.url) =>
  fetch(base + path, { method: 'POST', body: new URLSearchParams(fields), headers });

const askForToken = (fields: Fields) => post('/rest/AuthenticationService/OAuth/Token', fields);

/**
 * Checks the status at once, so a failed sign-in shows up here and not as a puzzling 401 later.
 * Tests that expect a refusal use askForToken instead.
 */
async function signIn(username: string, base = platform.url) {
  const answer = await post('/rest/AuthenticationService/OAuth/Token', tokenForm(username), {}, base);
  expect(answer.status).toBe(200);
  return answer.json();
}

const bearer = (credentials: { access_token: string }) => ({
  authorization: `Bearer ${credentials.access_token}`,
});

const get = (path: string, fields: Fields, headers = {}, base = platform.url) =>
  fetch(`${base}${path}?${new URLSearchParams(fields)}`, { headers });

test('a request is refused for whatever is wrong with it, and the reason is shown', async () => {
  const anna = bearer(await signIn('anna'));
  const ok = { ...session, username: 'anna' };
  const { timezone, ...withoutTimezone } = ok;
  const profile = '/rest/WsDataManager/Profile';
  // Each case differs from a valid request in what its reason names. The second one both lacks
  // "username" and has a stray "user", which shows that the unexpected field is reported first.
  const cases: [path: string, fields: Fields, headers: object, status: number, reason: string][] = [
    ['/rest/WsDataManager/Profiles', ok, anna, 404, 'there is no such path'],
    [profile, { ...session, user: 'anna' }, anna, 400, '"user" is not expected here'],
    [profile, session, anna, 400, '"username" is missing'],
    [profile, withoutTimezone, anna, 400, '"timezone" is missing'],
    [profile, { ...ok, idInstitution: '12' }, anna, 400, '"idInstitution" is not an institution id'],
    [profile, { ...ok, idInstitution: '[14]' }, anna, 403, 'not in institution 14'],
    [profile, { ...ok, profile: 'FCT' }, anna, 403, 'no profile "FCT"'],
    [profile, { ...ok, username: 'marco' }, anna, 403, 'may not see the data'],
    [profile, ok, {}, 401, 'no access token'],
    [profile, ok, bearer({ access_token: 'made up' }), 401, 'not one of this server'],
    ['/rest/WsDataManager/Tasks', { ...ok, date: '1/2/2026' }, anna, 400, '"date" is not a day'],
  ];
  for (const [path, fields, headers, status, reason] of cases) {
    // Emptied for each case, so that the comparison below also proves that one refusal writes
    // exactly one line.
    lines.length = 0;
    expect((await get(path, fields, headers)).status, reason).toBe(status);
    expect(lines).toEqual([expect.stringContaining(reason)]);
  }
  expect(platform.refusals).toHaveLength(cases.length);
  // The unspoiled request passes, so the refusals above came from the changes and not from the
  // common fields.
  expect((await get(profile, ok, anna)).status).toBe(200);
});

test('nobody can read a secret from the record or the console', async () => {
  const credentials = await signIn('anna');
  // A wrong password must be masked as well, since a refused request is both recorded and logged.
  await askForToken(tokenForm('anna', 'a guess'));
  await post('/rest/AuthenticationService/OAuth/Token/Refresh', { refresh_token: credentials.refresh_token });
  const shown = JSON.stringify(platform.received) + lines.join();
  // Without this, an empty record would satisfy the checks below.
  expect(shown).toContain('anna');
  for (const secret of [sha256('sunflower'), sha256('a guess'), credentials.refresh_token]) {
    expect(shown).not.toContain(secret);
  }
});

test('the record keeps only the beginning of a photograph', async () => {
  const fileBase64 = 'A'.repeat(3_000_000);
  const body = JSON.stringify({ attachments: [{ fileName: 'photo.png', fileBase64 }] });
  // No answer is checked, because the request is recorded whatever becomes of it.
  await fetch(platform.url, { method: 'POST', body, headers: { 'content-type': 'application/json' } });
  const [{ fields }] = platform.received;
  expect(fields).toMatchObject({ attachments: [{ fileName: 'photo.png' }] });
  // The text is cut to 10,000 letters and an ellipsis; 20,000 leaves room for the other fields but
  // not for the photograph.
  expect(JSON.stringify(fields).length).toBeLessThan(20_000);
});

test('an expired token is refused until it is refreshed, and not every refresh is granted', async () => {
  const credentials = await signIn('anna');
  const refresh = () =>
    post('/rest/AuthenticationService/OAuth/Token/Refresh', { refresh_token: credentials.refresh_token });
  const preferences = (headers: object) => get('/rest/Mobile/Preferences', session, headers);
  // Sets the expiry of the tokens given out so far to 0. Refresh tokens have no expiry, so the
  // refresh below still works.
  platform.expireTokens();
  expect((await preferences(bearer(credentials))).status).toBe(401);
  const renewed = await (await refresh()).json();
  expect((await preferences(bearer(renewed))).status).toBe(200);
  // Renewing adds a new access token and does not revive the old one.
  expect((await preferences(bearer(credentials))).status).toBe(401);
  // The same refresh token worked a moment ago; this switch alone makes it fail, until the next
  // reset.
  platform.refuseRefresh();
  expect((await refresh()).status).toBe(400);
});

// Each instance has its own Tokens, so the second finds no entry for a token that the first gave
// out.
test('a token of one instance opens nothing at the other', async () => {
  const headers = bearer(await signIn('anna'));
  const answer = await get('/rest/Mobile/Preferences', session, headers, platform.secondUrl);
  expect(answer.status).toBe(401);
});

// The order of these attempts matters, as each one depends on what the former left behind.
test('a failed sign-in asks for a captcha the next time, which serves once', async () => {
  const error = async (fields: Fields) => {
    const answer = await askForToken(fields);
    return answer.ok ? 'signed in' : (await answer.json()).error;
  };
  const captcha = (gRecaptchaResponse: string) => ({ gRecaptchaResponse, gRecaptchaResponseFromWeb: 'true' });
  expect(await error(tokenForm('anna', 'wrong'))).toBe('unauthorized');
  // The password is right this time, yet the failure before it makes a captcha necessary. An empty
  // answer counts as missing, a made-up one as wrong.
  expect(await error(tokenForm('anna'))).toBe('captcha_missing');
  expect(await error({ ...tokenForm('anna'), ...captcha('') })).toBe('captcha_missing');
  expect(await error({ ...tokenForm('anna'), ...captcha('made up') })).toBe('captcha_error');
  // The page carries a valid answer in its script, which is read from there in place of a person
  // solving it.
  const page = await (await fetch(`${platform.url}/CaptchaService.html`)).text();
  const answer = captcha(page.match(/answer = '(.*)'/)![1]!);
  // The captcha is accepted and used up although the password is wrong, so the right password with
  // the same answer fails next.
  expect(await error({ ...tokenForm('anna', 'wrong'), ...answer })).toBe('unauthorized');
  expect(await error({ ...tokenForm('anna'), ...answer })).toBe('captcha_error');
});

const reading = (date: string, value: string, dataType = 'BTV') => ({
  mac: '020000000020',
  username: 'anna',
  date,
  formalUsername: 'anna',
  comment: '',
  manual: false,
  dataList: [{ value, dataType }],
});

/**
 * The readings go as JSON text inside one form field, beside the session fields.
 */
const upload = (headers: object, ...readings: object[]) =>
  post('/rest/Mobile/Mhr/Measurements', { ...session, data: JSON.stringify(readings) }, headers);

test('a reading that comes again is reported and held once', async () => {
  const anna = bearer(await signIn('anna'));
  const first = reading('2026-01-05 08:00:00', '36.9');
  const second = reading('2026-01-05 20:00:00', '37.2');
  expect((await upload(anna, first)).status).toBe(200);
  // The first reading is held already and the second is new: the answer is 409 with position 0,
  // and the second is stored all the same.
  const again = await upload(anna, first, second);
  expect(again.status).toBe(409);
  expect(await again.json()).toEqual({ alreadyRegistered: [0], otherError: [] });
  // Stored dates have a "T" where the upload had a blank, so the comparison stops at the day.
  const held = platform.data.measurements.filter(({ date }) => date.startsWith('2026-01-05'));
  expect(held.map(({ values }) => values)).toEqual([['36.9'], ['37.2']]);
});

test('of a batch with a flaw nothing is stored', async () => {
  const anna = bearer(await signIn('anna'));
  const good = reading('2026-01-05 08:00:00', '36.9');
  const before = platform.data.measurements.length;
  // Each flaw is sent after a good reading, hence the "data[1]" in the reasons. If storing began
  // before all were checked, the good one would remain and the final count would be higher.
  const flawed: [object, string][] = [
    [{ ...good, manual: 'false' }, '"data[1].manual" is not true or false'],
    [{ ...good, date: '2026-01-05T08:00:00' }, '"data[1].date" is not a date and time'],
    [
      { ...good, dataList: [{ value: '36,9', dataType: 'BTV' }] },
      '"data[1].dataList[0].value" is not a number',
    ],
    [reading('2026-01-05 08:00:00', '120', 'SYS'), 'a value of BLP is missing'],
    [{ ...good, mac: '02:00:00:00:00:20' }, 'no device has the address'],
  ];
  for (const [flaw, reason] of flawed) {
    expect((await upload(anna, good, flaw)).status).toBe(400);
    expect(platform.refusals.at(-1)?.refusal).toContain(reason);
  }
  expect(platform.data.measurements).toHaveLength(before);
});

test('faults strike the paths they name, as often as they say', async () => {
  const anna = bearer(await signIn('anna'));
  const complete = () =>
    post(
      '/rest/WsDataManager/Task/Done',
      { ...session, idTask: '812', periodIndex: '60', done: 'true', expired: 'false', observations: '' },
      anna,
    );
  // Dropped before the work is done, so no completion is stored.
  platform.faults.add({ path: '*/Task/Done', drop: 'before', times: 1 });
  await expect(complete()).rejects.toThrow();
  expect(platform.data.completions).toHaveLength(0);
  // The client sees the same broken connection, but now the work has been done and only the answer
  // is lost.
  platform.faults.add({ path: '*/Task/Done', drop: 'after', times: 1 });
  await expect(complete()).rejects.toThrow();
  expect(platform.data.completions).toHaveLength(1);
  // Without a number of times the fault stays until it is cleared, and other paths go on working.
  platform.faults.add({ path: '*/Task/Done', status: 503 });
  expect((await complete()).status).toBe(503);
  expect((await get('/rest/Mobile/Preferences', session, anna)).status).toBe(200);
  platform.faults.clear();
  expect((await complete()).status).toBe(200);
});

test('the signalling socket asks who is there, and takes only a valid token', async () => {
  const { access_token: accessToken } = await signIn('anna');
  const socket = new WebSocket(`${platform.url.replace('http', 'ws')}/signaling`);
  const answers: string[] = [];
  socket.on('message', (data) => answers.push(String(data)));
  // Listens before anything is sent, so that the close cannot be missed. The promise resolves to
  // the close code, the event's first argument.
  const closed = new Promise((resolve) => socket.on('close', resolve));
  await new Promise((resolve) => socket.on('open', resolve));
  const send = (frame: object) => socket.send(JSON.stringify(frame));
  const authenticate = (token: string) =>
    send({ action: 'authentication', authentication: { username: 'anna', accessToken: token } });

  // Any frame before the authentication is answered with "nosession".
  send({ key: 'hb', issuer: { username: 'anna' } });
  await expect.poll(() => answers).toEqual(['{"action":"nosession"}']);
  authenticate(accessToken);
  // The sign-in is awaited by polling: signal returns the number of sockets it reached, which
  // becomes 1 once this one belongs to anna.
  await expect.poll(() => platform.signal('anna', { action: 'starting' })).toBe(1);
  expect(JSON.stringify(platform.frames)).not.toContain(accessToken);
  authenticate('made up');
  // 1008 is the WebSocket code for a policy violation.
  expect(await closed).toBe(1008);
});

test('faults strike the signalling too: a socket opens late, or not at all', async () => {
  // Failure resolves too, with the error's message, so one comparison covers both outcomes.
  const open = () => {
    const socket = new WebSocket(`${platform.url.replace('http', 'ws')}/signaling`);
    return new Promise<string>((resolve) => {
      socket.on('open', () => resolve('open'));
      socket.on('error', ({ message }) => resolve(message));
    });
  };
  platform.faults.add({ path: '/signaling', status: 503, times: 1 });
  expect(await open()).toContain('503');
  platform.faults.add({ path: '/signaling', drop: 'before', times: 1 });
  // Node reports a connection that ends without an answer as "socket hang up".
  expect(await open()).toContain('hang up');
  platform.faults.add({ path: '/signaling', delayMs: 200, times: 1 });
  const start = performance.now();
  expect(await open()).toBe('open');
  // Slightly under the 200 ms of the fault, since timers and clock need not agree to the
  // millisecond.
  expect(performance.now() - start).toBeGreaterThan(190);
});

test('everyone on the list can sign in or is refused for the reason that is theirs', async () => {
  // Promise.all keeps the order of the list whichever answer comes first, so the refused people
  // can be compared in a fixed order.
  const outcomes = await Promise.all(
    people.map(async ({ username, instance }) => {
      // People are known only to their own instance, so each signs in at the address of theirs.
      const base = instance === 'rosewood' ? platform.url : platform.secondUrl;
      const answer = await post('/rest/AuthenticationService/OAuth/Token', tokenForm(username), {}, base);
      return [username, answer.ok ? 'in' : (await answer.json()).error];
    }),
  );
  const refused = outcomes.filter(([, outcome]) => outcome !== 'in');
  // Both send the right form at their first attempt after the reset, so the reason lies in the
  // state they start with. Anyone else who was refused would appear here and fail the test.
  expect(refused).toEqual([
    ['henk', 'captcha_missing'],
    ['elena', 'entity_not_active'],
  ]);
});

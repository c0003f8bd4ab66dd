import { beforeEach, expect, test } from 'vitest';
import { demoPlatform, phoneAt } from '@/core/testing/demo_session';
import { CredentialsModel } from '@/models/credentials.model';
import { NetworkResponseModel } from '@/network/network_response.model';
import { authenticationRepository } from './authentication.repository';

const demo = await demoPlatform();
beforeEach(() => phoneAt(demo));

test('a person signs in with a password of any letters', async () => {
  demo.data.account('anna')!.password = 'Maçã-Überraschung 1';
  const credentials = await authenticationRepository.login('Maçã-Überraschung 1', 'anna');
  expect(credentials).toBeInstanceOf(CredentialsModel);
  expect(credentials).toMatchObject({ username: 'anna', profile: 'USR', idInstitution: 12 });
  expect(String(credentials)).not.toContain((credentials as CredentialsModel).accessToken);
});

test('a refused sign-in says why, and one without a network says that no answer came', async () => {
  const refused = await authenticationRepository.login('wrong', 'anna');
  expect(refused).toMatchObject({ statusCode: 401, data: { error: 'unauthorized' } });
  const phone = await phoneAt(demo);
  phone.setNetwork('none');
  const unanswered = await authenticationRepository.login('sunflower', 'anna');
  expect(unanswered).toBeInstanceOf(NetworkResponseModel);
  expect(unanswered).toMatchObject({ statusCode: -1 });
});

test.each([
  ['no captcha answer', undefined, []],
  ['an empty one', '', ['gRecaptchaResponse', 'gRecaptchaResponseFromWeb']],
])('a sign-in with %s sends exactly its fields', async (_, answer, captchaFields) => {
  await authenticationRepository.login('sunflower', 'anna', answer);
  const device = ['manufacturer', 'model', 'androidVersion', 'serial'];
  expect(Object.keys(demo.received.at(-1)!.fields)).toEqual([
    ...['username', 'password', ...device, 'language'],
    ...captchaFields,
  ]);
});

test('only the server’s own refusal ends a session', async () => {
  const { refreshToken } = (await authenticationRepository.login('sunflower', 'anna')) as CredentialsModel;
  const refresh = () => authenticationRepository.refreshAccessToken(refreshToken!);
  expect(await refresh()).toMatchObject({ accessToken: expect.any(String) });
  demo.faults.add({ status: 503, times: 1 });
  expect(await refresh()).toBeNull();
  demo.faults.add({ drop: 'before', times: 1 });
  expect(await refresh()).toBeNull();
  demo.refuseRefresh();
  expect(await refresh()).toBe('refused');
});

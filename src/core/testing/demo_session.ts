import { afterAll, beforeEach } from 'vitest';
import { ConfigHolder } from '@/core/configuration/config_holder';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { sessionManager } from '@/core/session/session_manager';
import { CredentialsModel } from '@/models/credentials.model';
import { dioClient } from '@/network/dio_client';
import { installPlatform } from '@/platform/platform';
import { type TestPlatform, testPlatform } from '@/platform/testing/test_platform';
import { authenticationRepository } from '@/repositories/authentication.repository';
import { type DemoPlatform, people, startDemoPlatform } from '../../../demo/server';

/** The demo platform for the tests of a file: each one finds it as it was at the start. */
export async function demoPlatform(): Promise<DemoPlatform> {
  const demo = await startDemoPlatform({ port: 0, log: () => {} });
  beforeEach(() => demo.reset());
  afterAll(() => demo.stop());
  return demo;
}

/** A fresh phone on which the demo platform is chosen. */
export async function phoneAt(demo: DemoPlatform): Promise<TestPlatform> {
  const instances = JSON.stringify([{ name: 'Demo', url: demo.url }]);
  const phone = testPlatform({ remoteConfig: { instances } });
  installPlatform(phone);
  await translator.init(supportedLanguages.en);
  await ConfigHolder.initialize();
  await ConfigHolder.updateApiUrl(demo.url);
  dioClient.reload();
  await sessionManager.init();
  return phone;
}

/** A fresh phone on which one of the demo people holds credentials. */
export async function signedInPhoneAt(demo: DemoPlatform, username: string): Promise<TestPlatform> {
  const phone = await phoneAt(demo);
  await obtainCredentials(username);
  return phone;
}

/** On the phone that is in use. */
export async function obtainCredentials(username: string) {
  const person = people.find((each) => each.username === username);
  const credentials = await authenticationRepository.login(person?.password ?? '', username);
  if (!(credentials instanceof CredentialsModel)) throw new Error(`${username} could not sign in`);
  await sessionManager.setCredentials(credentials);
}

import { beforeEach, expect, test } from 'vitest';
import { ViewState } from '@/core/domain/base_controller';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, obtainCredentials, signedInPhoneAt } from '@/core/testing/demo_session';
import { TermsOfUseScreenController } from './terms_of_use_screen.controller';

const demo = await demoPlatform();
let controller: TermsOfUseScreenController;
beforeEach(() => {
  controller = new TermsOfUseScreenController();
  return () => controller.dispose();
});

test.each([
  ['anna', true, false],
  ['clara', false, false],
  ['rui', false, true],
])(
  'what %s has to do: terms accepted %s, password to change %s',
  async (username, accepted, passwordChange) => {
    await signedInPhoneAt(demo, username);
    await controller.getTermsOfUseData();
    expect(controller).toMatchObject({
      viewState: ViewState.success,
      termsOfUse: { accepted },
      passwordChange,
    });
  },
);

test('terms that could not be read are asked for again, and accepted by nobody meanwhile', async () => {
  await signedInPhoneAt(demo, 'anna');
  demo.faults.add({ path: '*/Consent', drop: 'before', times: 1 });
  await controller.getTermsOfUseData();
  expect(controller).toMatchObject({ viewState: ViewState.error, termsOfUse: null });
  await controller.getTermsOfUseData();
  expect(controller).toMatchObject({ viewState: ViewState.success, termsOfUse: { accepted: true } });
});

test('terms count without the rules for passwords', async () => {
  await signedInPhoneAt(demo, 'rui');
  demo.faults.add({ path: '*/Password', status: 500 });
  await controller.getTermsOfUseData();
  expect(controller).toMatchObject({ viewState: ViewState.success, passwordChange: false });
});

test('nothing of one person is left for the next, not even by a late answer', async () => {
  await signedInPhoneAt(demo, 'anna');
  controller.currentPassword = 'sunflower';
  const load = controller.getTermsOfUseData();
  await sessionManager.logOut();
  await obtainCredentials('clara');
  await load;
  expect(controller).toMatchObject({ termsOfUse: null, currentPassword: '', viewState: ViewState.idle });
});

test('a consent that the server has not kept can be given again', async () => {
  await signedInPhoneAt(demo, 'clara');
  await controller.getTermsOfUseData();
  demo.faults.add({ path: '*/Consent', status: 200, body: { success: false }, times: 1 });
  expect(await controller.acceptTerms()).toBe(false);
  expect(controller.termsOfUse).not.toBeNull();
  expect(await controller.acceptTerms()).toBe(true);
  expect(demo.data.account('clara')?.termsAccepted).toBe(true);
});

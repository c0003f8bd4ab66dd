import { beforeEach, expect, test } from 'vitest';
import { sessionManager } from '@/core/session/session_manager';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { patientTabItems } from './tab_type';

const demo = await demoPlatform();
beforeEach(() => signedInPhoneAt(demo, 'marco'));

const shared = ['home', 'clinicalData', 'health', 'tasks'];
const rest = ['devices', 'chat', 'patientLocation', 'userData'];

test.each([
  ['FCT', true, [...shared, 'surveys', 'helpContent', ...rest]],
  ['FCT', false, [...shared, ...rest]],
  ['ICT', true, [...shared, 'helpContent', ...rest]],
  ['SUP', true, ['tasks', 'userData']],
  ['VOL', true, ['tasks', 'userData']],
])(
  'a carer with the profile %s (surveys and videos: %s) sees %j of a patient',
  async (profile, isOn, tabs) => {
    await sessionManager.setProfile(profile);
    sessionManager.featurePreferences = sessionManager.featurePreferences.copyWith({
      surveyPreferenceSync: isOn,
      helpVideosPreferenceSync: isOn,
    });
    expect(patientTabItems()).toEqual(tabs);
  },
);

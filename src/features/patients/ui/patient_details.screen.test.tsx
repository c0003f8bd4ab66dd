import { expect, test } from 'vitest';
import { page as browser } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import '@/app.css';
import { ViewState } from '@/core/domain/base_controller';
import { useController } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { rootNavigator } from '@/core/navigation/navigator';
import { NavigatorView } from '@/core/navigation/navigator_view';
import { sessionManager } from '@/core/session/session_manager';
import { MeasurementController } from '@/features/measurements/domain/measurement.controller';
import { PatientModel } from '@/models/patient.model';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { TabType } from '../domain/tab_type';
import { page } from './patient_details.screen';
import { tabItems } from './patient_tabs';

let isDamaged = true;

function Health() {
  useController(getIt(MeasurementController));
  if (isDamaged) throw new Error('A record is damaged');
  return <p>98 %</p>;
}

test('a tab of a patient’s record that can’t be drawn is loaded anew to try again', async () => {
  installPlatform(testPlatform());
  await translator.init(supportedLanguages.en);
  sessionManager.credentials = sessionManager.credentials.copyWith({ username: 'marco', profile: 'FCT' });
  sessionManager.selectedPatient = PatientModel.fromJson({ username: 'anna', name: 'Anna', idEntity: 1001 });
  const measurements = getIt(MeasurementController);
  await expect.poll(() => measurements.viewState).not.toBe(ViewState.busy);
  measurements.addListener(() => {
    if (measurements.viewState === ViewState.busy) isDamaged = false;
  });
  Object.assign(tabItems.health, { shows: () => ({ Screen: Health }) });
  rootNavigator.start(async () => page({ initialTabKey: TabType.health }), '/patient_details_screen');
  await render(<NavigatorView />);
  await browser.getByRole('button', { name: 'Try again' }).click();
  await expect.element(browser.getByText('98 %')).toBeVisible();
});

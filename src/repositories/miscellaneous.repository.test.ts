import { beforeEach, expect, test } from 'vitest';
import { getIt } from '@/core/injection/get_it';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { ErrorReport, SharedPreferencesModel } from '@/models/error_report.model';
import { miscellaneousRepository } from './miscellaneous.repository';
import { SettingsRepository } from './settings.repository';

const demo = await demoPlatform();
beforeEach(() => signedInPhoneAt(demo, 'anna'));

test('an error report arrives as it was written', async () => {
  const report = new ErrorReport({
    availableMemSize: 0,
    buildType: 'release',
    username: 'anna',
    userEmail: '',
    androidVersion: '14',
    stackTrace: 'at home',
    reportId: 'b1',
    manufacturer: 'Test',
    userComment: 'It stopped',
    appVersionCode: '1',
    isSilent: false,
    appVersionName: '1.0.0',
    userCrashDate: '2026-05-04T09:30:00.000',
    phoneModel: 'Phone',
    exception: 'Error',
    sharedPreferences: new SharedPreferencesModel({
      pinEnabled: true,
      biometricsEnabled: false,
      patternEnabled: false,
      firstTimeLogin: false,
      takeMeasurements: true,
      remindOfMedication: false,
      scheduleAppointments: false,
      passiveModeActive: false,
    }),
    applicationLog: 'I 2026: one\nE 2026: two\n',
  });
  expect(await miscellaneousRepository.sendErrorReport(report)).toBe(true);
  expect(demo.data.errorReports).toEqual([expect.objectContaining(report.toJson())]);
});

test('preferences are read, and without an answer nothing is taken for them', async () => {
  demo.data.account('anna')!.featurePreferences.gamificationPreferenceSync = true;
  const settings = getIt(SettingsRepository);
  const preferences = await settings.getUserPreferences();
  expect(preferences?.featurePreferences.gamificationPreferenceSync).toBe(true);
  demo.faults.add({ path: '*/Preferences', status: 403, times: 1 });
  expect(await settings.getUserPreferences()).toBeNull();
});

test('a file is fetched from its whole address, as bytes or as text', async () => {
  const logo = `${demo.url}/images/logo.svg`;
  const text = await miscellaneousRepository.getTextFile(logo);
  expect(text).toContain('<svg');
  expect(new TextDecoder().decode((await miscellaneousRepository.getFile(logo))!)).toBe(text);
  expect(await miscellaneousRepository.getFile(`${logo}.old`)).toBeNull();
});

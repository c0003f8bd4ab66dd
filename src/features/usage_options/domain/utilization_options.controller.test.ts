import { expect, test } from 'vitest';
import { sessionManager } from '@/core/session/session_manager';
import { installPlatform } from '@/platform/platform';
import { testPlatform } from '@/platform/testing/test_platform';
import { UtilizationOptionsController } from './utilization_options.controller';

test('only what was chosen is on after a restart, and everything for whoever skips the choice', async () => {
  const phone = testPlatform();
  installPlatform(phone);
  const stored = () =>
    ['takeMeasurements', 'remindOfMedication', 'scheduleAppointments'].map((key) =>
      phone.restart().preferences.get(key),
    );
  const controller = new UtilizationOptionsController();
  controller.toggleMedicationOption();
  controller.toggleAppointmentOption();
  controller.toggleAppointmentOption();
  await controller.setPreferences();
  expect(stored()).toEqual([false, true, false]);
  expect(sessionManager.remindOfMedication).toBe(true);
  await controller.setAllPreferences();
  expect(stored()).toEqual([true, true, true]);
});

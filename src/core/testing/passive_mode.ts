import { vi } from 'vitest';
import type { TestPlatform } from '@/platform/testing/test_platform';
import { Customizations } from '../customizations/customizations';
import { sessionManager } from '../session/session_manager';

/** The signed-in person uses passive mode, and its service runs on this phone, whatever the hour of the test. */
export async function usePassiveMode(phone: TestPlatform) {
  vi.spyOn(Customizations, 'showPatientGeolocation', 'get').mockReturnValue(false);
  phone.surroundings.backgroundService.isRunning = true;
  await sessionManager.setPassiveMode(true);
}

/*
 * Keeps the proxy and the switch for advanced settings in the platform's preferences.
 */
import { dioClient } from '@/network/dio_client';
import type { ProxyModel } from '@/network/proxy.model';
import { platform } from '@/platform/platform';

const advancedSettingsKey = 'isEnvironmentAdvancedSettingsEnabled';

export { getProxy } from '@/network/proxy.model';

/** The next request takes the new way. */
export async function setProxy({ isEnabled, ip, port }: ProxyModel) {
  await platform.preferences.set('isProxyEnabled', isEnabled);
  await platform.preferences.set('proxyIp', ip);
  await platform.preferences.set('proxyPort', port);
  // Runs only after all three writes have succeeded. If one fails, the promise rejects without a
  // reload, and the values written before it stay stored.
  dioClient.reload();
}

export const getEnvironmentAdvancedSettingsState = () =>
  platform.preferences.get<boolean>(advancedSettingsKey) ?? false;

export const setEnvironmentAdvancedSettingsState = (isEnabled: boolean) =>
  platform.preferences.set(advancedSettingsKey, isEnabled);

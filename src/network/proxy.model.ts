/*
 * Reads the proxy settings afresh from the stored preferences at each call; without them the proxy
 * is off and its texts are empty.
 */
import { platform } from '@/platform/platform';

/** The person's own HTTP proxy. */
export interface ProxyModel {
  readonly isEnabled: boolean;
  readonly ip: string;
  readonly port: string;
}

export const getProxy = (): ProxyModel => ({
  isEnabled: platform.preferences.get<boolean>('isProxyEnabled') ?? false,
  ip: platform.preferences.get<string>('proxyIp') ?? '',
  port: platform.preferences.get<string>('proxyPort') ?? '',
});

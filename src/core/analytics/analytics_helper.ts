import type { CredentialsModel } from '@/models/credentials.model';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { ConfigHolder } from '../configuration/config_holder';

export const AnalyticsHelper = {
  logAppOpen: () => platform.analytics.logEvent('app_open'),

  async logLogin({ profile }: CredentialsModel) {
    await platform.analytics.logEvent('login');
    await platform.analytics.setUserProperty('user_role', profile ?? '');
    await platform.analytics.setUserProperty('instance', ConfigHolder.instance?.name ?? 'undefined');
  },

  async logEvent(name: string, parameters: Record<string, string | number>) {
    await platform.analytics.logEvent(name, parameters);
    void Utils.log(`[Analytics] ${name} ${JSON.stringify(parameters)}`);
  },
};

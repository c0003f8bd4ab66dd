import { ConfigHolder } from '@/core/configuration/config_holder';
import { rootNavigator } from '@/core/navigation/navigator';
import { EnvironmentDialog } from '@/features/login/ui/environment_dialog';
import { platform } from '@/platform/platform';
import type { Group } from '../group';

const names = ['Rosewood', 'Alderbrook', 'Birchfield', 'qa Rosewood'];

async function open() {
  await ConfigHolder.initialize();
  return rootNavigator.showDialog(
    () => <EnvironmentDialog instanceNames={names} currentInstanceName="Alderbrook" />,
    { isDismissible: false, transition: 'panel' },
  );
}

export default {
  dialogs: {
    'Server instance': open,
    'Server instance, with a proxy': async () => {
      await platform.preferences.set('isEnvironmentAdvancedSettingsEnabled', true);
      await platform.preferences.set('isProxyEnabled', true);
      await platform.preferences.set('proxyIp', '192.168.1.20');
      return open();
    },
  },
} satisfies Group;

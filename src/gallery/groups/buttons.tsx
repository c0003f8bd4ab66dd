import { AppButtonWidget } from '@/core/ui/app_button.widget';
import type { Group } from '../group';

export default {
  specimens: {
    'Main button': <AppButtonWidget text="Save" onTap={() => {}} />,
    'Main button, waiting': <AppButtonWidget text="Save" isLoading />,
    'Main button, not enabled': <AppButtonWidget text="Save" enabled={false} />,
    'Main button, not enabled, own colour': (
      <AppButtonWidget text="Save" enabled={false} disabledColor="bg-dark-blue/30" />
    ),
    'Main button, outlined': <AppButtonWidget text="Save" outlined />,
  },
} satisfies Group;

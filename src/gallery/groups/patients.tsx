import { rootNavigator } from '@/core/navigation/navigator';
import { NotificationRow } from '@/features/notifications/ui/notification_row';
import { Counter } from '@/features/patients/ui/counter';
import { PatientFilterDialog } from '@/features/patients/ui/patient_filter.dialog';
import { NotificationModel } from '@/models/notification.model';
import type { Group } from '../group';

const notification = (type: string, message: string, watched: boolean) => (
  <NotificationRow
    notification={
      new NotificationModel({ idNotification: 1, type, message, watched, date: new Date().toISOString() })
    }
    onSeen={() => {}}
  />
);

export default {
  specimens: {
    Counters: (
      <div className="flex justify-around">
        <Counter count={3} label="critical" look="critical" />
        <Counter count={120} label="attention" look="alert" />
        <Counter count={99} label="stable" look="good" />
      </div>
    ),
    'Notifications: a new alert, and one that was seen': (
      <ul>
        {notification('HLT', 'Your blood pressure was above its limit', false)}
        {notification('INFO', 'The health centre is closed on Monday, and on Tuesday until noon', true)}
      </ul>
    ),
  },
  dialogs: {
    'Filter patients': () =>
      rootNavigator.showDialog(() => (
        <PatientFilterDialog
          institutions={['Rosewood Health Centre', 'Riverside Day Clinic']}
          onFilterSelected={() => {}}
        />
      )),
  },
} satisfies Group;

import { useLocalizations } from '@/core/domain/use_controller';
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

function Counters() {
  const texts = useLocalizations();
  return [1, 2, 120].map((count) => (
    <div key={count} className="flex flex-wrap justify-around gap-y-12 py-8">
      <Counter count={count} label={texts.counted('patientsTab.criticalState', count)} look="critical" />
      <Counter count={count} label={texts.text('patientsTab.alertState')} look="alert" />
      <Counter count={count} label={texts.counted('patientSurveysTab.answered', count)} look="good" />
    </div>
  ));
}

export default {
  specimens: {
    Counters: <Counters />,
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

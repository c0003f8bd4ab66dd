import { rootNavigator } from '@/core/navigation/navigator';
import { DatePickerWidget } from '@/core/ui/date_picker.widget';
import { DateRange, DateTimePickerWidget } from '@/core/ui/date_time_picker.widget';
import { NotificationTimePickerWidget } from '@/core/ui/notification_time_picker.widget';
import { PeriodicityPickerWidget } from '@/core/ui/periodicity_picker.widget';
import { PickerCustomWidget } from '@/core/ui/picker_custom.widget';
import { SetFullDateDialog } from '@/core/ui/set_full_date.dialog';
import { TimePickerWidget } from '@/core/ui/time_picker.widget';
import { PeriodicityModel, PeriodicityTypeEnum } from '@/models/periodicity.model';
import type { Group } from '../group';

const date = new Date(2026, 2, 7, 10, 7);
const every = (options: number) => new PeriodicityModel({ type: PeriodicityTypeEnum.daily, options });
const specialties = ['Anaesthesia', 'Cardiology', 'Dermatology', 'Endocrinology', 'Gastroenterology'];

const panel = (build: () => React.ReactNode) => () =>
  rootNavigator.showDialog(build, { transition: 'panel' });
const card = (build: () => React.ReactNode) => () => rootNavigator.showDialog(build);

export default {
  dialogs: {
    Day: panel(() => <DatePickerWidget initialDate={date} onSelected={console.info} />),
    'Day and time': panel(() => (
      <DateTimePickerWidget initialDate={date} range={DateRange.monthRange} onSelected={console.info} />
    )),
    Time: panel(() => <TimePickerWidget initialTime={date} onSelected={console.info} />),
    'Date of the past': panel(() => (
      <SetFullDateDialog initialDate={date} pastOnly onSelected={console.info} />
    )),
    Date: panel(() => <SetFullDateDialog initialDate={date} pastOnly={false} onSelected={console.info} />),
    Periodicity: card(() => (
      <PeriodicityPickerWidget initialPeriodicity={every(1)} onSelected={console.info} />
    )),
    'Periodicity, none of those offered': card(() => (
      <PeriodicityPickerWidget initialPeriodicity={every(2)} onSelected={console.info} />
    )),
    'Notification time': card(() => (
      <NotificationTimePickerWidget initialIndex={9} onSelected={console.info} />
    )),
    'Any options': card(() => (
      <PickerCustomWidget
        title="Specialty"
        options={specialties}
        initialPosition={1}
        onSelected={console.info}
      />
    )),
    'Two options': card(() => (
      <PickerCustomWidget
        title="Gender"
        options={['Male', 'Female']}
        initialPosition={0}
        onSelected={console.info}
      />
    )),
  },
} satisfies Group;

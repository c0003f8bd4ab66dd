import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { InputTriggerWidget } from '@/core/ui/input_trigger.widget';
import { NotificationTimePickerWidget } from '@/core/ui/notification_time_picker.widget';
import { TaskConstants } from '@/resources/task_constants';

interface AlertRowProps {
  /** In `TaskConstants.notificationTimeValues`; -1 for none. */
  index: number;
  onSelected: (index: number) => void;
}

/** The row of a form that says how long before its begin something alerts. */
export function AlertRow({ index, onSelected }: AlertRowProps) {
  const texts = useLocalizations();
  const time = TaskConstants.notificationTimeValues[index];
  const choose = () =>
    rootNavigator.showDialog(() => (
      <NotificationTimePickerWidget initialIndex={index} onSelected={onSelected} />
    ));
  return (
    <InputTriggerWidget
      iconAsset="assets/images/notifications.svg"
      label={texts.text('addTaskScreen.reminder')}
      value={time ? texts.text(`chooseNotificationTimeDialog.${time}`) : ''}
      hasValue
      hasError={false}
      onTap={choose}
    />
  );
}

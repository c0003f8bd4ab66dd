import { TaskConstants } from '@/resources/task_constants';
import { useLocalizations } from '../domain/use_controller';
import { ChoiceCard } from './choice_card';

interface NotificationTimePickerWidgetProps {
  /** Receives a position in `TaskConstants.notificationTimeValues`, or -1. */
  onSelected: (index: number) => void;
  /** -1 for none. */
  initialIndex: number;
}

/** The dialog that asks how long before a task or reminder the phone calls. */
export function NotificationTimePickerWidget({
  onSelected,
  initialIndex,
}: NotificationTimePickerWidgetProps) {
  const texts = useLocalizations();
  return (
    <ChoiceCard
      title={texts.text('addTaskScreen.reminder')}
      options={TaskConstants.notificationTimeValues.map((value) =>
        texts.text(`chooseNotificationTimeDialog.${value}`),
      )}
      initialIndex={initialIndex}
      onKeep={onSelected}
      allowsNone
      className="max-h-470 min-h-470"
    />
  );
}

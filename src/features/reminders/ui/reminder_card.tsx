import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { TaskTime } from '@/features/tasks/ui/task_time';
import type { ReminderModel } from '@/models/reminder.model';

interface ReminderCardProps {
  reminder: ReminderModel;
  /** The one whose plan is on show. */
  day: Date;
}

/** One reminder among the tasks of a day. A tap opens its details. */
export function ReminderCard({ reminder, day }: ReminderCardProps) {
  const texts = useLocalizations();
  const { taskInformation, executed } = reminder;
  return (
    <button
      type="button"
      className="flex min-h-95 w-full flex-col justify-center gap-6 rounded-10 bg-readable-reminder-orange p-12 text-left text-15 text-white shadow-md"
      onClick={() => rootNavigator.pushNamed('/reminder_details_screen', { reminderDetailsKey: reminder })}
    >
      <span className="flex w-full items-center justify-between gap-8">
        <span className="font-bold">{texts.text('summaryTab.reminder')}</span>
        <TaskTime begin={taskInformation.begin} day={day} isDark executed={executed} />
      </span>
      <span className="line-clamp-1">{taskInformation.title}</span>
      <span className="line-clamp-1">{taskInformation.description}</span>
    </button>
  );
}

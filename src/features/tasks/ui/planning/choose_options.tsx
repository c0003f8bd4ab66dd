import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppImage } from '@/core/ui/app_image';
import { TaskCategoryEnum } from '@/models/task_category';
import type { StepProps } from './add_task.screen';
import { AlertRow } from './alert_row';
import { chooseTaskNameScreen } from './choose_task_name.screen';
import { ScheduleFields } from './schedule_fields';

/** The last step: which task it is, when, and how long before it alerts. */
export function ChooseOptionsScreen({ controller }: StepProps) {
  const texts = useLocalizations();
  return (
    <div className="flex flex-col gap-12">
      {controller.taskCategory !== TaskCategoryEnum.measurement && <TaskName controller={controller} />}
      <h2 className="font-semibold text-16">{texts.text('addTaskScreen.scheduling')}</h2>
      <ScheduleFields schedule={controller.schedule} />
      <AlertRow
        index={controller.notificationTimeIndex}
        onSelected={(index) => controller.setNotificationTime(index)}
      />
    </div>
  );
}

function TaskName({ controller }: StepProps) {
  const texts = useLocalizations();
  const { definition, taskDefinitions } = controller;
  const choose = () =>
    rootNavigator.push({
      page: async () => ({
        Screen: chooseTaskNameScreen(taskDefinitions, (chosen) => controller.setTaskDefinition(chosen)),
      }),
    });
  return (
    <button
      type="button"
      className="flex min-h-48 items-center gap-8 rounded-24 bg-main-blue/15 px-16 text-16"
      onClick={choose}
    >
      <span className={`grow ${definition ? 'font-semibold' : 'text-readable-blue'}`}>
        {definition?.taskName ?? texts.text('addTaskScreen.selectTask')}
      </span>
      <AppImage asset="assets/images/down-arrow.svg" className="size-24 text-main-blue" />
    </button>
  );
}

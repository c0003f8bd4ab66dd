import { useConnectivity } from '@/core/connectivity/use_connectivity';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { AppImage } from '@/core/ui/app_image';

/** Nothing at all is planned around today. */
export function NoTasks({ canAdd = true }: { canAdd?: boolean }) {
  const texts = useLocalizations();
  const { isPatient } = sessionManager;
  const message = sessionManager.selectedPatient
    ? 'noTasksPatient'
    : isPatient
      ? 'noTasksMessageCantAdd'
      : 'noTasksMessage';
  return (
    <div className="flex flex-col items-center gap-24 px-20 py-32">
      <Disc size="size-250" iconSize="size-120" />
      <p className="text-center text-18">{texts.text(`tasksTab.${message}`)}</p>
      {canAdd && (
        <div className="w-full max-w-250">
          <AddButton />
        </div>
      )}
    </div>
  );
}

/** A task for the patient who is open, where the carer may plan one; otherwise a reminder. */
function AddButton() {
  const texts = useLocalizations();
  const canPlan =
    useConnectivity() && sessionManager.selectedPatient && sessionManager.hasProfile(['FCT', 'ICT']);
  return canPlan ? (
    <AppButtonWidget
      text={texts.text('tasksTab.addTask')}
      onTap={() => rootNavigator.pushNamed('/add_task_screen')}
    />
  ) : (
    <AppButtonWidget
      text={texts.text('tasksTab.addReminder')}
      onTap={() => rootNavigator.pushNamed('/add_reminder_screen')}
    />
  );
}

export function NoTasksToday() {
  const texts = useLocalizations();
  return (
    <div className="flex flex-col items-center gap-12 px-20">
      <Disc size="size-100" iconSize="size-48" />
      <p className="text-center text-16">
        {texts.text(`tasksTab.${sessionManager.selectedPatient ? 'noTasksTodayPatient' : 'noTasksToday'}`)}
      </p>
    </div>
  );
}

const Disc = ({ size, iconSize }: { size: string; iconSize: string }) => (
  <div className={`grid place-items-center rounded-full bg-main-blue/15 text-main-blue/60 ${size}`}>
    <AppImage asset="assets/images/tasks.svg" className={iconSize} />
  </div>
);

import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { AppImage } from '@/core/ui/app_image';
import type { TaskModel } from '@/models/task.model';
import { TaskConstants } from '@/resources/task_constants';
import * as Utils from '@/utils/utils';
import { ActionTaskExecutionType } from '../domain/action_task_execution_type';
import { isBetweenDoses } from '../domain/occurrence';
import { TaskController } from '../domain/task.controller';
import { TaskExecutionModelExtension } from '../domain/task_execution_extension';
import { runTaskAction } from './run_task_action';

interface TaskCardButtonWidgetProps {
  task: TaskModel;
  action: ActionTaskExecutionType;
  isFromSummary?: boolean;
  /** Called when the task was done by this very tap. */
  onDone?: () => void;
}

/** Does one thing with a task. */
export function TaskCardButtonWidget(props: TaskCardButtonWidgetProps) {
  const { task, action, isFromSummary = false, onDone } = props;
  const texts = useLocalizations();
  const { isMovingOn } = useController(getIt(TaskController)).outcomes;
  const { taskExecution } = task;
  const isPositive = [ActionTaskExecutionType.accept, ActionTaskExecutionType.doneExternally].includes(
    action,
  );
  // "Done" again, on a card that stays: whoever wonders whether the first tap has counted would tick off the evening's dose.
  const isNextDose = action === ActionTaskExecutionType.accept && isBetweenDoses(task);
  const key = isNextDose ? 'nextDose' : TaskExecutionModelExtension.getButtonTextKey(taskExecution, action);
  const text = texts.text(`summaryTab.${key}`);
  return (
    <button
      type="button"
      // In a list, every task has such a button.
      aria-label={`${text}: ${TaskConstants.getSubject(task, texts)}`}
      className={`flex min-h-48 items-center justify-center gap-8 px-12 py-6 font-semibold text-16 leading-tight ${isPositive ? 'text-readable-blue' : 'text-dark-blue/75'}`}
      disabled={isMovingOn}
      onClick={() =>
        runTaskAction(task, action, { updateFromSummary: isFromSummary, onDone }).catch(Utils.logFailure)
      }
    >
      <AppImage
        asset={TaskExecutionModelExtension.getButtonIcon(taskExecution, action)}
        className="size-24"
      />
      {text}
    </button>
  );
}

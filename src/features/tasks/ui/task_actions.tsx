import type { TaskModel } from '@/models/task.model';
import { ActionTaskExecutionType } from '../domain/action_task_execution_type';
import { TaskExecutionModelExtension } from '../domain/task_execution_extension';
import { TaskCardButtonWidget } from './task_card_button.widget';

interface TaskActionsProps {
  task: TaskModel;
  isFromSummary?: boolean;
  /** Closes what the task stands on, once it is done. */
  onDone?: () => void;
  className: string;
}

/** What the person can do with a task that is due. After its time, only saying why not is left. */
export function TaskActions({ task, isFromSummary, onDone, className }: TaskActionsProps) {
  const { accept, reject, expired } = ActionTaskExecutionType;
  const isCall = TaskExecutionModelExtension.isCall(task.taskExecution);
  const actions = task.taskExecution.isToBeJustify() ? [expired] : isCall ? [reject] : [accept, reject];
  return (
    <div className={className}>
      {actions.map((action) => (
        <TaskCardButtonWidget
          key={action}
          task={task}
          action={action}
          isFromSummary={isFromSummary}
          onDone={onDone}
        />
      ))}
    </div>
  );
}

import type { TaskModel } from '@/models/task.model';
import { ActionTaskExecutionType } from '../domain/action_task_execution_type';
import { TaskExecutionModelExtension } from '../domain/task_execution_extension';
import { CallAction } from './call_action';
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
  const button = (action: ActionTaskExecutionType) => (
    <TaskCardButtonWidget task={task} action={action} isFromSummary={isFromSummary} onDone={onDone} />
  );
  if (task.taskExecution.isToBeJustify()) return <div className={className}>{button(expired)}</div>;
  const isCall = TaskExecutionModelExtension.isCall(task.taskExecution);
  return (
    <div className={className}>
      {isCall ? <CallAction task={task}>{button(accept)}</CallAction> : button(accept)}
      {button(reject)}
    </div>
  );
}

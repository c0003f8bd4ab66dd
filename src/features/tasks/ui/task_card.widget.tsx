import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import { AppImage } from '@/core/ui/app_image';
import type { TaskModel } from '@/models/task.model';
import { TaskConstants } from '@/resources/task_constants';
import { isDone } from '../domain/occurrence';
import { TaskController } from '../domain/task.controller';
import { TaskExecutionModelExtension } from '../domain/task_execution_extension';
import { canAct } from '../domain/task_rights';
import { TaskActions } from './task_actions';
import { TaskTime } from './task_time';
import { TasksPatientCard } from './tasks_patient_card';

interface TaskCardWidgetProps {
  task: TaskModel;
  /** It stands in a summary, which shows only today. */
  isFromSummary?: boolean;
}

/** One task, with what can be done about it now. A tap opens its details. */
export function TaskCardWidget({ task, isFromSummary = false }: TaskCardWidgetProps) {
  const controller = useController(getIt(TaskController));

  function open() {
    controller.currentTask = task;
    void rootNavigator.pushNamed('/task_details_screen');
  }

  return (
    <article className="rounded-10 bg-white shadow-md">
      <button
        type="button"
        className={`flex min-h-95 w-full flex-col justify-center gap-6 rounded-10 p-12 text-left text-15 text-white ${TaskExecutionModelExtension.getColor(task.taskExecution)}`}
        onClick={open}
      >
        <TaskSummary task={task} />
      </button>
      {controller.viewState !== ViewState.busy && canAct(task) && (
        <TaskActions task={task} isFromSummary={isFromSummary} className="flex justify-around" />
      )}
    </article>
  );
}

function TaskSummary({ task }: { task: TaskModel }) {
  const texts = useLocalizations();
  const { taskExecution, executed } = task;
  return (
    <>
      <span className="flex w-full items-center justify-between gap-8">
        <span className="flex min-w-0 flex-wrap items-center gap-x-4 font-bold leading-tight">
          <CategoryLabel task={task} />
          {executed && <Result isDone={isDone(task)} />}
        </span>
        <TaskTime begin={taskExecution.begin} isDark executed={executed} />
      </span>
      {!sessionManager.selectedPatient && <TasksPatientCard task={task} />}
      {!executed && taskExecution.description !== '' && (
        <span className="font-semibold">{taskExecution.description}</span>
      )}
      <span>{TaskConstants.getMeasurementTaskTitle(task, texts)}</span>
    </>
  );
}

/** "Medication (patient)" */
function CategoryLabel({ task }: { task: TaskModel }) {
  const texts = useLocalizations();
  const category = task.taskExecution.getTaskType();
  const label = texts.text(`summaryTab.${category === 'unknown' ? 'custom' : category}`);
  const executor = executors.find((each) => each.toUpperCase() === task.executor);
  return executor ? `${label} (${texts.text(`tasksTab.${executor}`)})` : label;
}

const executors = ['patient', 'self', 'other'] as const;

const Result = ({ isDone }: { isDone: boolean }) => {
  const texts = useLocalizations();
  return (
    <span
      className={`grid size-20 place-items-center rounded-20 text-white ring-1 ring-white ${isDone ? 'bg-readable-green' : 'bg-alert'}`}
    >
      <AppImage
        asset={isDone ? 'assets/images/done.svg' : 'assets/images/missing.svg'}
        className="size-14"
        label={texts.text(isDone ? 'tasksTab.done' : 'tasksTab.rejected')}
      />
    </span>
  );
};

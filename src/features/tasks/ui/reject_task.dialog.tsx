import type { FormEvent } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { useRoute } from '@/core/navigation/route_context';
import { DialogCard } from '@/core/ui/dialog_card';
import { InputWidget } from '@/core/ui/input.widget';
import type { TaskModel } from '@/models/task.model';
import { TaskCategoryEnum } from '@/models/task_category';
import * as Utils from '@/utils/utils';
import { rejectTask } from '../domain/carry_out_task';
import { TaskController } from '../domain/task.controller';
import { reportOutcome } from './report_outcome';

interface RejectTaskDialogProps {
  task: TaskModel;
  /** Its time has passed. */
  expired: boolean;
  updateFromSummary: boolean;
}

/** Asks why a task is not carried out, and records that. */
export function RejectTaskDialog({ task, ...options }: RejectTaskDialogProps) {
  const texts = useLocalizations();
  const route = useRoute();
  const controller = getIt(TaskController);
  const isAppointment = task.taskExecution.getTaskType() === TaskCategoryEnum.appointment;
  const title = texts.text(`rejectTaskDialog.${isAppointment ? 'appointmentTitle' : 'title'}`);

  function send(event: FormEvent) {
    event.preventDefault();
    reportOutcome(task, rejectTask(task, options), { done: false }).catch(Utils.logFailure);
    route.close();
  }

  return (
    <DialogCard title={title} className="max-h-full">
      <form className="flex flex-col gap-16" onSubmit={send}>
        <div className="px-16">
          <InputWidget
            hint={texts.text('tasksTab.comments')}
            initialText={controller.observations}
            lines={5}
            textInputAction="done"
            validator={(text) => (text === '' ? texts.text('rejectTaskDialog.missing') : undefined)}
            onChanged={(text) => {
              controller.observations = text;
            }}
          />
        </div>
        <button
          type="submit"
          className="min-h-56 border-dark-blue/15 border-t font-semibold text-16 text-readable-blue"
          data-testid="reject_task_dialog_button"
        >
          {texts.text('rejectTaskDialog.send')}
        </button>
      </form>
    </DialogCard>
  );
}

import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { AnswerButton, QuestionCard } from '@/core/ui/question_card';
import type { TaskModel } from '@/models/task.model';
import { isInSeries } from '../../domain/planning/edit_task.controller';

/** Opens the editor in place of the details; for a series, after asking whether all of it is meant. */
export async function editTask(task: TaskModel) {
  if (!isInSeries(task)) return rootNavigator.replaceNamed('/edit_task_screen', { taskToEditKey: task });
  const editAllOccurrencesKey = await rootNavigator.showDialog<boolean>(() => <EditTaskDialog />);
  if (editAllOccurrencesKey === undefined) return;
  await rootNavigator.replaceNamed('/edit_task_screen', { taskToEditKey: task, editAllOccurrencesKey });
}

function EditTaskDialog() {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <QuestionCard question={texts.text('editTaskDialog.message')}>
      <AnswerButton text={texts.text('editTaskDialog.no')} onTap={() => route.close(false)} />
      <AnswerButton text={texts.text('editTaskDialog.yes')} isMain onTap={() => route.close(true)} />
    </QuestionCard>
  );
}

import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { useRoute } from '@/core/navigation/route_context';
import { MessageType } from '@/core/ui/message_type';
import { AnswerButton, QuestionCard } from '@/core/ui/question_card';
import { useOutcomeMessage } from '@/core/ui/use_outcome_message';
import * as Utils from '@/utils/utils';
import { TaskController } from '../domain/task.controller';

interface ConfirmDeletionDialogProps {
  /** Of the texts. */
  prefix: 'deleteTaskDialog' | 'deleteReminderDialog';
  /** Answers whether it is gone. */
  remove: () => Promise<boolean>;
  /** Closes what has shown it. */
  onRemoved: () => void;
}

/** Asks before a task or reminder is deleted, deletes it, and says how that went. */
export function ConfirmDeletionDialog({ prefix, remove, onRemoved }: ConfirmDeletionDialogProps) {
  const texts = useLocalizations();
  const tell = useOutcomeMessage();
  const route = useRoute();
  const [isBusy, setBusy] = useState(false);

  async function confirm() {
    setBusy(true);
    const isRemoved = await remove();
    route.close();
    if (isRemoved) onRemoved();
    // It may also be gone when only the answer was lost.
    getIt(TaskController).getTasks().catch(Utils.logFailure);
    await tell(
      texts.text(`${prefix}.${isRemoved ? 'successMsg' : 'errorMsg'}`),
      isRemoved ? MessageType.success : MessageType.error,
    );
  }

  return (
    <QuestionCard question={texts.text(`${prefix}.message`)} isBusy={isBusy}>
      <AnswerButton
        text={texts.text(`${prefix}.cancel`)}
        icon="assets/images/close.svg"
        onTap={() => route.close()}
      />
      <AnswerButton
        text={texts.text(`${prefix}.delete`)}
        icon="assets/images/delete-task.svg"
        isMain
        onTap={confirm}
      />
    </QuestionCard>
  );
}

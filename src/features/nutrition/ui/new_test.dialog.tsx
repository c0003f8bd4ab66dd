import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { AnswerButton, QuestionCard } from '@/core/ui/question_card';
import type { Doubt } from '../domain/glucose_doubt';

interface NewTestDialogProps {
  /** In mg/dL. */
  value: number;
  doubt: Doubt;
}

/** Asks whether a glucose says how the patient is now. Closes with the answer. */
export function NewTestDialog({ value, doubt }: NewTestDialogProps) {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <QuestionCard question={texts.textWithVariables(`nutrition.food.insulin.doubt.${doubt}`, { X: value })}>
      <AnswerButton
        text={texts.text('nutrition.food.insulin.doubt.isOld')}
        onTap={() => route.close(false)}
      />
      <AnswerButton text={texts.text('nutrition.food.insulin.doubt.isNew')} onTap={() => route.close(true)} />
    </QuestionCard>
  );
}

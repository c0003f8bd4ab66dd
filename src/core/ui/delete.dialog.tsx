import { useLocalizations } from '../domain/use_controller';
import type { TextKey } from '../localization/text_key';
import { useRoute } from '../navigation/route_context';
import { AnswerButton, QuestionCard } from './question_card';

/** The texts of a question: its "message", and "remove" and "cancel" on the buttons. */
type QuestionPrefix = {
  [Key in TextKey]: Key extends `${infer Prefix}.remove`
    ? `${Prefix}.message` | `${Prefix}.cancel` extends TextKey
      ? Prefix
      : never
    : never;
}[TextKey];

/** Asks before something is deleted. Closes with true for "delete"; everything else means "keep". */
export function DeleteDialog({ prefix }: { prefix: QuestionPrefix }) {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <QuestionCard question={texts.text(`${prefix}.message`)} onClose={() => route.close(false)}>
      <ButtonDeleteDialogWidget prefix={prefix} isRemove={false} />
      <ButtonDeleteDialogWidget prefix={prefix} isRemove />
    </QuestionCard>
  );
}

interface ButtonDeleteDialogWidgetProps {
  prefix: QuestionPrefix;
  isRemove: boolean;
}

/** One of the two answers. */
export function ButtonDeleteDialogWidget({ prefix, isRemove }: ButtonDeleteDialogWidgetProps) {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <AnswerButton
      text={texts.text(`${prefix}.${isRemove ? 'remove' : 'cancel'}`)}
      icon={isRemove ? 'assets/images/delete.svg' : 'assets/images/close.svg'}
      isMain={isRemove}
      onTap={() => route.close(isRemove)}
    />
  );
}

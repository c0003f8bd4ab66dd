import { useRoute } from '../navigation/route_context';
import { AppButtonWidget } from './app_button.widget';
import { QuestionCard } from './question_card';

interface TwoAnswersDialogProps {
  question: string;
  /** What it closes with, and what its button says. */
  answers: readonly [Answer, Answer];
}

interface Answer {
  value: string | boolean;
  text: string;
}

/** Asks what nobody can guess: the buttons look alike, and stand apart. Closing it gives no answer. */
export function TwoAnswersDialog({ question, answers }: TwoAnswersDialogProps) {
  const route = useRoute();
  return (
    <QuestionCard question={question}>
      <div className="flex w-full flex-col gap-16 px-16 pb-8">
        {answers.map(({ value, text }) => (
          <AppButtonWidget key={text} text={text} outlined onTap={() => route.close(value)} />
        ))}
      </div>
    </QuestionCard>
  );
}

import { useLocalizations } from '@/core/domain/use_controller';
import { fieldText, standardLook } from '@/core/ui/text_field';
import { CompletePhraseInputTypeEnum } from '../data/question.model';

interface SentenceQuestionSurveyWidgetProps {
  typeInputSentence: CompletePhraseInputTypeEnum;
  /** The sentence, cut at its blanks. */
  sentenceParts: readonly string[];
  sentenceAnswers: readonly string[];
  /** Receives a blank's new text and its position. */
  onChanged: (text: string, blank: number) => void;
}

/** A question that is answered by filling in the blanks of a sentence. */
export function SentenceQuestionSurveyWidget(props: SentenceQuestionSurveyWidgetProps) {
  const { typeInputSentence, sentenceParts, sentenceAnswers, onChanged } = props;
  const texts = useLocalizations();
  const field = (blank: number) => ({
    className: `${fieldText} ${standardLook} px-16`,
    value: sentenceAnswers[blank],
    onChange: ({ target }: { target: { value: string } }) => onChanged(target.value, blank),
  });

  switch (typeInputSentence) {
    case CompletePhraseInputTypeEnum.textArea:
      return (
        <textarea
          {...field(0)}
          className={`${field(0).className} field-sizing-content max-h-220 min-h-96 resize-none py-12`}
          aria-label={texts.text('answerSurveyScreen.yourAnswer')}
        />
      );
    case CompletePhraseInputTypeEnum.multipleInputs:
      return sentenceAnswers.map((_, blank) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a blank is its place.
        <label key={blank} className="flex items-center gap-12">
          <input {...field(blank)} className={`${field(blank).className} h-48 max-w-120`} />
          {sentenceParts[blank + 1]}
        </label>
      ));
    case CompletePhraseInputTypeEnum.textCompletePhrase:
      return (
        <p className="text-18 leading-[3]">
          {sentenceParts.map((part, position) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a part is its place.
            <span key={position}>
              {position > 0 && (
                <input
                  {...field(position - 1)}
                  className={`${field(position - 1).className} inline-block! h-40 w-100!`}
                  aria-label={`${sentenceParts[position - 1]}…${part}`}
                />
              )}
              {part}
            </span>
          ))}
        </p>
      );
    default:
      return 'Other case';
  }
}

import { useState } from 'react';
import { AppImage } from '@/core/ui/app_image';
import type { Question } from '../data/question.model';
import type { Group } from '../data/survey.model';
import { QuestionOptionsSurveyWidget } from './question_options_survey.widget';

/** A group's title and score; a tap shows the answers. */
export function GroupAnswersWidget({ group }: { group: Group }) {
  const { title, score, questions } = group;
  const [isOpen, setOpen] = useState(false);
  return (
    <section>
      <h2>
        <button
          type="button"
          className="flex min-h-56 w-full items-center justify-between gap-12 py-8 text-left font-bold text-18 leading-tight"
          aria-expanded={isOpen}
          onClick={() => setOpen(!isOpen)}
        >
          <span>
            {title}
            {score !== null && `: ${Math.round(score)}`}
          </span>
          <AppImage
            asset="assets/images/down-arrow.svg"
            className={`size-24 transition-transform ${isOpen ? 'rotate-180' : ''}`}
          />
        </button>
      </h2>
      {isOpen && questions.map((question) => <AnsweredQuestion key={question.id} question={question} />)}
    </section>
  );
}

const AnsweredQuestion = ({ question }: { question: Question }) => (
  <fieldset className="flex flex-col gap-8 pb-20">
    <legend className="pb-8 font-semibold text-dark-blue/75">{question.text}</legend>
    {question.options.map((option) => (
      <QuestionOptionsSurveyWidget
        key={option.id}
        text={option.text ?? ''}
        textSize={14}
        isSelected={question.isChosen(option)}
        name={`question ${question.id}`}
      />
    ))}
  </fieldset>
);

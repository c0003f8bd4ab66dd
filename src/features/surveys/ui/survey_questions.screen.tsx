import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import type { Page } from '@/core/navigation/route_entry';
import { CloseButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { LoadingLocalizedErrorMessage } from '@/core/ui/loading_error_message';
import { TurnArrow } from '@/core/ui/turn_arrow';
import type { Question } from '../data/question.model';
import type { SurveyModel } from '../data/survey.model';
import { QuestionOptionsSurveyWidget } from './question_options_survey.widget';
import { questionTitle } from './question_title';

export const page = ({ surveyDetailsKey }: { surveyDetailsKey: SurveyModel }): Page => ({
  Screen: surveyQuestionsScreen(surveyDetailsKey),
});

/** A carer reads what a survey asks, one question after the other. */
const surveyQuestionsScreen = (survey: SurveyModel) => () => <SurveyQuestionsScreen survey={survey} />;

function SurveyQuestionsScreen({ survey }: { survey: SurveyModel }) {
  const texts = useLocalizations();
  const [questionIndex, setQuestionIndex] = useState(0);
  const question = survey.orderedQuestions[questionIndex];
  return (
    <main className="flex h-full flex-col">
      <CustomAppBarWidget
        leading={<CloseButtonAppBarWidget />}
        title={question ? questionTitle(survey, questionIndex, texts) : ' '}
      />
      {question ? (
        <QuestionToRead
          key={questionIndex}
          question={question}
          text={survey.isMultipleChoice ? question.text : null}
        />
      ) : (
        <LoadingLocalizedErrorMessage topPadding={48} />
      )}
      <Arrows index={questionIndex} count={survey.orderedQuestions.length} onTurn={setQuestionIndex} />
    </main>
  );
}

/** Without a text it says that patients can't answer the survey. */
function QuestionToRead({ question, text }: { question: Question; text: string | null }) {
  const texts = useLocalizations();
  return (
    <div className="flex min-h-0 grow flex-col gap-12 overflow-y-auto px-20 pt-8 pb-20">
      {text === null ? (
        <p className="py-20 text-center">{texts.text('surveyScreen.incompatibleSurvey')}</p>
      ) : (
        <h2 className="pb-8 font-bold text-22 leading-tight">{text}</h2>
      )}
      {question.options.map((option) => (
        <QuestionOptionsSurveyWidget key={option.id} text={option.text ?? ''} textSize={16} />
      ))}
    </div>
  );
}

interface ArrowsProps {
  index: number;
  count: number;
  onTurn: (index: number) => void;
}

function Arrows({ index, count, onTurn }: ArrowsProps) {
  const texts = useLocalizations();
  if (count < 2) return null;
  return (
    <footer className="flex shrink-0 justify-between px-20 py-16">
      <TurnArrow
        isShown={index > 0}
        label={texts.text('answerSurveyScreen.previousQuestion')}
        onTap={() => onTurn(index - 1)}
      />
      <TurnArrow
        isShown={index + 1 < count}
        isForward
        label={texts.text('answerSurveyScreen.nextQuestion')}
        onTap={() => onTurn(index + 1)}
      />
    </footer>
  );
}

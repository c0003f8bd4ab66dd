import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import * as Utils from '@/utils/utils';
import type { SurveyModel } from '../data/survey.model';
import { InformationCardSurveyWidget } from './information_card_survey.widget';

interface SurveyCardProps {
  survey: SurveyModel;
  /** The patient begins to answer. */
  onOpen: () => void;
}

/** One of the patient's surveys, with the way to answer it. */
export function SurveyCard({ survey, onOpen }: SurveyCardProps) {
  const texts = useLocalizations();
  const route = useRoute();

  async function answer() {
    onOpen();
    const isThrough = await rootNavigator.pushNamed('/answer_survey_screen', { surveyToAnswer: survey });
    if (isThrough) route.close();
  }

  return (
    <article className="flex h-full flex-col justify-between gap-20 rounded-20 bg-white p-20">
      <div className="-m-8 min-h-0 overflow-y-auto p-8">
        <InformationCardSurveyWidget
          isNew={survey.state === 'NEW'}
          title={survey.title ?? ''}
          startDate={survey.dateStart}
          endDate={survey.dateEnd}
          numberOfQuestions={survey.getNumberOfQuestions()}
          showsNumberOfQuestions={!survey.isProcedure}
        />
      </div>
      {survey.isMultipleChoice ? (
        <AppButtonWidget
          text={texts.text('surveyScreen.answerNow')}
          onTap={() => void answer().catch(Utils.logFailure)}
        />
      ) : (
        <p className="text-center">{texts.text('surveyScreen.incompatibleSurvey')}</p>
      )}
    </article>
  );
}

import { isToday } from 'date-fns';
import { useLocalizations } from '@/core/domain/use_controller';
import { StringNullableExtension } from '@/core/extensions/string_extension';
import { AppImage } from '@/core/ui/app_image';
import { FittedText } from '@/core/ui/fitted_text';
import { NewContentIndicator } from '@/core/ui/new_content_indicator';
import * as Utils from '@/utils/utils';

interface InformationCardSurveyWidgetProps {
  isNew: boolean;
  title: string;
  subtitle?: string | null;
  /** Dates in ISO 8601. */
  startDate?: string | null;
  endDate?: string | null;
  numberOfQuestions: number;
  showsNumberOfQuestions: boolean;
}

/** What a card says about its survey. */
export function InformationCardSurveyWidget(props: InformationCardSurveyWidgetProps) {
  const { isNew, title, subtitle, startDate, endDate, numberOfQuestions, showsNumberOfQuestions } = props;
  const texts = useLocalizations();
  const minutes = Math.ceil(numberOfQuestions / 2);
  return (
    <div className="flex flex-col items-start gap-8">
      <div className="flex w-full items-center justify-between">
        <AppImage asset="assets/images/questionnaire.svg" className="size-40 text-main-blue" />
        {isNew && <NewContentIndicator text={texts.text('surveyScreen.newText')} />}
      </div>
      <h2 className="hyphens-auto break-words font-bold text-20 leading-tight">{title}</h2>
      {subtitle && <p>{subtitle}</p>}
      {startDate && <p className="text-14 text-dark-blue/75">{Utils.getSurveyStartDate(startDate, texts)}</p>}
      <hr className="my-4 w-full border-main-blue/30" />
      {endDate && <LastDay endDate={endDate} />}
      <p>
        {texts.text('surveyScreen.estimatedDuration')} {minutes} {texts.text('surveyScreen.minute')}
      </p>
      {showsNumberOfQuestions && (
        <p>
          {numberOfQuestions}{' '}
          {texts.text(`surveyScreen.${numberOfQuestions === 1 ? 'question' : 'questions'}`)}
        </p>
      )}
    </div>
  );
}

function LastDay({ endDate }: { endDate: string }) {
  const texts = useLocalizations();
  const day = StringNullableExtension.toDateOrNull(endDate);
  const isUrgent = day !== null && isToday(day);
  return (
    <div
      className={`flex w-full items-center gap-8 font-semibold ${isUrgent ? 'text-alert' : 'text-readable-blue'}`}
    >
      <AppImage asset="assets/images/time.svg" className="size-24" />
      <FittedText
        className="grow"
        text={`${texts.text('surveyScreen.answerUntil')} ${Utils.getSurveyEndDate(endDate, texts)}`}
      />
    </div>
  );
}

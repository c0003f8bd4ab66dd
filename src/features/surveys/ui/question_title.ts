import type { AppLocalizations } from '@/core/localization/app_localizations';
import type { SurveyModel } from '../data/survey.model';

/** "Question 2 of 5"; how many a procedure asks depends on the answers. */
export function questionTitle(survey: SurveyModel, position: number, texts: AppLocalizations) {
  const current = `${texts.text('answerSurveyScreen.question')} ${position + 1}`;
  if (survey.isProcedure) return current;
  return `${current} ${texts.text('answerSurveyScreen.of')} ${survey.getNumberOfQuestions()}`;
}

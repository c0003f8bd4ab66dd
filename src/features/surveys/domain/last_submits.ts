import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import type { SurveyModel } from '../data/survey.model';

const key = 'lastSurveySubmitKey';

/** By questionnaire: when it was last finished on this phone, in milliseconds since 1970. */
function lastSubmits(): Readonly<Record<string, number>> {
  try {
    return JSON.parse(platform.preferences.get<string>(key) ?? '{}');
  } catch (error) {
    Utils.logFailure(error);
    return {};
  }
}

export const keepLastSubmit = (idQuiz: number) =>
  platform.preferences.set(key, JSON.stringify({ ...lastSubmits(), [idQuiz]: Date.now() }));

/** Each with the moment when its questionnaire was last finished here. */
export function withLastSubmits(surveys: readonly SurveyModel[]) {
  const submits = lastSubmits();
  return surveys.map((survey) => {
    const submit = submits[String(survey.idQuiz)];
    return submit === undefined ? survey : survey.copyWith({ lastSubmit: new Date(submit) });
  });
}

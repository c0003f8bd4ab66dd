import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';

const key = 'lastSurveySubmitKey';

/** By questionnaire: when it was last finished on this phone, in milliseconds since 1970. */
export function lastSubmits(): Readonly<Record<string, number>> {
  try {
    return JSON.parse(platform.preferences.get<string>(key) ?? '{}');
  } catch (error) {
    Utils.logFailure(error);
    return {};
  }
}

export const keepLastSubmit = (idQuiz: number) =>
  platform.preferences.set(key, JSON.stringify({ ...lastSubmits(), [idQuiz]: Date.now() }));

import { useController } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import type { Destination } from '@/core/navigation/destination';
import { sessionManager } from '@/core/session/session_manager';
import { ContactController } from '@/features/contacts/domain/contact.controller';
import { SurveyController } from '@/features/surveys/domain/survey.controller';

/** The screens outside the tabs on which something new waits. */
export function useHomeNews(): readonly Destination['route'][] {
  const { hasNewSurveys } = useController(getIt(SurveyController));
  const { hasUnreadMessages } = useController(getIt(ContactController));
  const hasSurveys = sessionManager.featurePreferences.surveyPreferenceSync;
  return [
    ...(hasUnreadMessages ? (['/contact_screen'] as const) : []),
    ...(hasSurveys && hasNewSurveys ? (['/survey_screen'] as const) : []),
  ];
}

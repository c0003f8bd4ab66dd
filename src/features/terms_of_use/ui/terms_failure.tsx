import { sessionManager } from '@/core/session/session_manager';
import { StartFailure } from '@/features/login/ui/start_failure';
import type { TermsOfUseScreenController } from '../domain/terms_of_use_screen.controller';

/** Without the terms nobody gets on: the person asks for them again, or signs out. */
export const TermsFailure = ({ controller }: { controller: TermsOfUseScreenController }) => (
  <StartFailure
    {...(controller.isRefused
      ? { messageKey: 'termsOfUseScreen.noAccess' }
      : { onRetry: () => controller.getTermsOfUseData() })}
    onLeave={() => sessionManager.logOut()}
  />
);

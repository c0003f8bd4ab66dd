import { useLocalizations } from '@/core/domain/use_controller';
import { sessionManager } from '@/core/session/session_manager';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import type { TermsOfUseScreenController } from '../domain/terms_of_use_screen.controller';

/** Without the terms nobody gets on: the person asks for them again, or signs out. */
export function TermsFailure({ controller }: { controller: TermsOfUseScreenController }) {
  const texts = useLocalizations();
  return (
    <div className="grid h-full content-center gap-20 px-20 text-center">
      <p role="alert">{texts.text('homeScreen.genericErrorMsg')}</p>
      <AppButtonWidget text={texts.text('homeScreen.retry')} onTap={() => controller.getTermsOfUseData()} />
      <AppButtonWidget
        text={texts.text('loginScreen.backToLogin')}
        outlined
        onTap={() => sessionManager.logOut()}
      />
    </div>
  );
}

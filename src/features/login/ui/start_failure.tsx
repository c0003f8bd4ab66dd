import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppButtonWidget } from '@/core/ui/app_button.widget';

interface StartFailureProps {
  onRetry: () => void;
  /** Leads back to the login. */
  onLeave?: () => void;
}

const openLogin = () => rootNavigator.pushNamedAndRemoveAll('/login_screen');

/** The start could not go on by itself: the person tries again, or signs in anew. */
export function StartFailure({ onRetry, onLeave = openLogin }: StartFailureProps) {
  const texts = useLocalizations();
  return (
    <div className="grid h-full content-center gap-20 px-20 text-center">
      <p role="alert">{texts.text('homeScreen.genericErrorMsg')}</p>
      <AppButtonWidget text={texts.text('homeScreen.retry')} onTap={onRetry} />
      <AppButtonWidget text={texts.text('loginScreen.backToLogin')} outlined onTap={onLeave} />
    </div>
  );
}

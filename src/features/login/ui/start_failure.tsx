import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppButtonWidget } from '@/core/ui/app_button.widget';

interface StartFailureProps {
  /** What went wrong, where that is known. */
  messageKey?: TextKey;
  /** Missing where it can't help. */
  onRetry?: () => void;
  /** Leads back to the login. */
  onLeave?: () => void;
}

const openLogin = () => rootNavigator.pushNamedAndRemoveAll('/login_screen');

/** The start could not go on by itself: the person tries again, or signs in anew. */
export function StartFailure(props: StartFailureProps) {
  const { messageKey = 'homeScreen.genericErrorMsg', onRetry, onLeave = openLogin } = props;
  const texts = useLocalizations();
  return (
    <div className="grid h-full content-center gap-20 px-20 text-center">
      <p role="alert">{texts.text(messageKey)}</p>
      {onRetry && <AppButtonWidget text={texts.text('homeScreen.retry')} onTap={onRetry} />}
      <AppButtonWidget text={texts.text('loginScreen.backToLogin')} outlined onTap={onLeave} />
    </div>
  );
}

import { useLocalizations } from '../domain/use_controller';
import { AppButtonWidget } from './app_button.widget';
import { LoadingLocalizedErrorMessage } from './loading_error_message';

/** Stands in place of a screen or a tab that could not be loaded, and offers to try again. */
export function LoadingFailure({ onRetry }: { onRetry: () => void }) {
  const texts = useLocalizations();
  return (
    <div className="grid gap-20 px-20 pt-48">
      <LoadingLocalizedErrorMessage sidePadding={0} />
      <AppButtonWidget text={texts.text('homeScreen.retry')} onTap={onRetry} />
    </div>
  );
}

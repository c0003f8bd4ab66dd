import { useConnectivity } from '../connectivity/use_connectivity';
import { useLocalizations } from '../domain/use_controller';
import { AppButtonWidget } from './app_button.widget';
import { LoadingLocalizedErrorMessage } from './loading_error_message';

interface LoadingFailureProps {
  onRetry: () => void;
  /** The space around it; that of a whole screen when absent. */
  className?: string;
}

/** Stands in place of what could not be loaded, says when there is no network, and offers to try again. */
export function LoadingFailure({ onRetry, className = 'px-20 pt-48' }: LoadingFailureProps) {
  const texts = useLocalizations();
  const hasConnectivity = useConnectivity();
  return (
    <div className={`grid gap-20 ${className}`}>
      <LoadingLocalizedErrorMessage sidePadding={0} />
      {!hasConnectivity && (
        <p className="text-center font-semibold">{texts.text('homeDrawer.offlineMessage')}</p>
      )}
      <AppButtonWidget text={texts.text('homeScreen.retry')} onTap={onRetry} />
    </div>
  );
}

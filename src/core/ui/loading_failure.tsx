import { useEffect, useEffectEvent, useRef } from 'react';
import { useConnectivity } from '../connectivity/use_connectivity';
import { useLocalizations } from '../domain/use_controller';
import type { TextKey } from '../localization/text_key';
import { AppButtonWidget } from './app_button.widget';
import { LoadingLocalizedErrorMessage } from './loading_error_message';

interface LoadingFailureProps {
  onRetry: () => void;
  /** What went wrong, where that is known. */
  messageKey?: TextKey;
  /** The space around it; that of a whole screen when absent. */
  className?: string;
}

/**
 * Stands in place of what could not be loaded, says when there is no network, and offers to try again. When the network
 * returns, it does that by itself.
 */
export function LoadingFailure({ onRetry, messageKey, className = 'px-20 pt-48' }: LoadingFailureProps) {
  const texts = useLocalizations();
  const hasConnectivity = useConnectivity();
  const retry = useEffectEvent(onRetry);
  const hadConnectivity = useRef(hasConnectivity);
  // Once it is drawn again: what others have begun to load meanwhile is not loaded twice.
  useEffect(() => {
    if (hasConnectivity && !hadConnectivity.current) retry();
    hadConnectivity.current = hasConnectivity;
  }, [hasConnectivity]);
  return (
    <div className={`grid gap-20 ${className}`}>
      <LoadingLocalizedErrorMessage messageKey={messageKey} sidePadding={0} />
      {!hasConnectivity && (
        <p className="text-center font-semibold">{texts.text('homeDrawer.offlineMessage')}</p>
      )}
      <AppButtonWidget text={texts.text('homeScreen.retry')} onTap={onRetry} />
    </div>
  );
}

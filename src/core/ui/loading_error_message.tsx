import { useLocalizations } from '../domain/use_controller';
import type { TextKey } from '../localization/text_key';

interface Spacing {
  /** In pixels, whatever the size of the screen. */
  topPadding?: number;
  /** In pixels too; the usual margin of a screen when absent. */
  sidePadding?: number;
}

/** Stands in place of what could not be loaded. */
export function LoadingErrorMessage({ message, topPadding = 0, sidePadding }: Spacing & { message: string }) {
  return (
    <p
      className="text-center text-16"
      style={{ paddingTop: topPadding, paddingInline: sidePadding ?? 'calc(var(--unit) * 20)' }}
      role="status"
    >
      {message}
    </p>
  );
}

interface LocalizedProps extends Spacing {
  messageKey?: TextKey;
}

/** Without a key of its own it says that something went wrong, and to try again. */
export function LoadingLocalizedErrorMessage({
  messageKey = 'homeScreen.genericErrorMsg',
  ...spacing
}: LocalizedProps) {
  const texts = useLocalizations();
  return <LoadingErrorMessage message={texts.text(messageKey)} {...spacing} />;
}

import { useLocalizations } from '../domain/use_controller';
import { AppImage } from './app_image';

/** Leads to all measurements of the past. */
export function HistoryButton({ onTap }: { onTap: () => void }) {
  const texts = useLocalizations();
  return (
    <button
      type="button"
      className="flex min-h-48 min-w-200 items-center justify-center gap-8 rounded-48 bg-main-blue/15 font-semibold text-16 text-readable-blue"
      onClick={onTap}
    >
      <AppImage asset="assets/images/historic.svg" className="size-24" />
      {texts.text('measurementHistory.historyButton')}
    </button>
  );
}

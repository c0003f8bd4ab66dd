import { useLocalizations } from '../domain/use_controller';
import { AppImage } from './app_image';

/** Leads from a heading to all that stands under it; `of` is what the heading says. */
export function SeeAllButton({ of, onTap }: { of: string; onTap: () => void }) {
  const seeAll = useLocalizations().text('summaryTab.seeAll');
  return (
    <button
      type="button"
      className="-my-8 flex min-h-48 shrink-0 items-center gap-4 font-semibold text-readable-blue"
      aria-label={`${seeAll}: ${of}`}
      onClick={onTap}
    >
      {seeAll}
      <AppImage asset="assets/images/right-arrow.svg" className="size-20" />
    </button>
  );
}

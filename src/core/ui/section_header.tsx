import { useLocalizations } from '../domain/use_controller';
import { AppImage } from './app_image';

interface SectionHeaderProps {
  title: string;
  onSeeAll: () => void;
}

/** Stands over a part of a summary, and leads to all that there is of it. */
export function SectionHeader({ title, onSeeAll }: SectionHeaderProps) {
  const texts = useLocalizations();
  return (
    <header className="flex items-center justify-between gap-8">
      <h2 className="font-bold text-16">{title}</h2>
      <button
        type="button"
        className="-my-8 flex min-h-48 shrink-0 items-center gap-4 font-semibold text-readable-blue"
        aria-label={`${texts.text('summaryTab.seeAll')}: ${title}`}
        onClick={onSeeAll}
      >
        {texts.text('summaryTab.seeAll')}
        <AppImage asset="assets/images/right-arrow.svg" className="size-20" />
      </button>
    </header>
  );
}

import { SeeAllButton } from './see_all_button';

interface SectionHeaderProps {
  title: string;
  onSeeAll: () => void;
}

/** Stands over a part of a summary, and leads to all that there is of it. */
export function SectionHeader({ title, onSeeAll }: SectionHeaderProps) {
  return (
    <header className="flex items-center justify-between gap-8">
      <h2 className="font-bold text-16">{title}</h2>
      <SeeAllButton of={title} onTap={onSeeAll} />
    </header>
  );
}

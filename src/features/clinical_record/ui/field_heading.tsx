import { SeeAllButton } from '@/core/ui/see_all_button';

interface FieldHeadingProps {
  label: string;
  /** Opens the whole list. */
  onSeeAll?: () => void;
}

export function FieldHeading({ label, onSeeAll }: FieldHeadingProps) {
  return (
    <div className="flex items-center justify-between gap-8 pt-8">
      <h2 className="font-semibold text-16">{label}</h2>
      {onSeeAll && <SeeAllButton of={label} onTap={onSeeAll} />}
    </div>
  );
}

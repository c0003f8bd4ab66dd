import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';

interface FieldHeadingProps {
  label: string;
  /** Opens the whole list. */
  onSeeAll?: () => void;
}

export function FieldHeading({ label, onSeeAll }: FieldHeadingProps) {
  const texts = useLocalizations();
  return (
    <div className="flex items-center justify-between gap-8 pt-8">
      <h2 className="font-semibold text-16">{label}</h2>
      {onSeeAll && (
        <button
          type="button"
          className="-my-8 flex min-h-48 shrink-0 items-center gap-4 font-semibold text-readable-blue"
          aria-label={`${texts.text('addAllergyScreen.seeAll')}: ${label}`}
          onClick={onSeeAll}
        >
          {texts.text('addAllergyScreen.seeAll')}
          <AppImage asset="assets/images/right-arrow.svg" className="size-20" />
        </button>
      )}
    </div>
  );
}

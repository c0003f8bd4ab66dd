import { AppImage } from '@/core/ui/app_image';
import type { ImageAsset } from '@/resources/image_assets';

interface FilterCategoriesWidgetProps {
  icon?: ImageAsset;
  onTapCategory: () => void;
  /** A category is chosen. */
  isFiltered: boolean;
  label: string;
  onTapClear: () => void;
  /** There is something to clear. */
  canClear: boolean;
  clearLabel: string;
}

/** The row under a search field: a filter by category, and the way back to everything. */
export function FilterCategoriesWidget(props: FilterCategoriesWidgetProps) {
  const {
    icon = 'assets/images/category.svg',
    onTapCategory,
    isFiltered,
    label,
    onTapClear,
    canClear,
    clearLabel,
  } = props;
  return (
    <div className="flex items-center justify-between">
      <button type="button" className="flex min-h-48 items-center" onClick={onTapCategory}>
        <span
          className={`flex min-h-32 items-center gap-6 rounded-32 px-12 font-semibold text-14 ${isFiltered ? 'bg-dark-blue text-white' : 'bg-dark-blue/15'}`}
        >
          <AppImage asset={icon} className="size-18" />
          {label}
        </span>
      </button>
      <button
        type="button"
        className={`min-h-48 px-8 font-semibold text-readable-blue ${canClear ? '' : 'opacity-50'}`}
        onClick={onTapClear}
      >
        {clearLabel}
      </button>
    </div>
  );
}

import { AppImage } from '@/core/ui/app_image';
import { CheckSquare } from '@/core/ui/checkbox.widget';
import type { ImageAsset } from '@/resources/image_assets';

export interface CatalogueItemBehaviour {
  onTap: () => void;
  /** Several can be chosen; otherwise a tap leads on. */
  isSelectable?: boolean;
  isSelected?: boolean;
}

interface CatalogueItemProps extends CatalogueItemBehaviour {
  icon: ImageAsset;
  title: string | null;
  theme: string | null;
}

/** One row of a catalogue. */
export function CatalogueItem(props: CatalogueItemProps) {
  const { onTap, isSelectable = false, isSelected = false } = props;
  if (isSelectable) {
    return (
      // biome-ignore lint/a11y/noLabelWithoutControl: the square is the control.
      <label className={`${row} cursor-pointer`}>
        <CheckSquare value={isSelected} onTap={onTap} />
        <Description {...props} />
      </label>
    );
  }
  return (
    <button type="button" className={row} onClick={onTap}>
      <Description {...props} />
      <AppImage asset="assets/images/right-arrow.svg" className="size-24 text-readable-blue" />
    </button>
  );
}

const row =
  'flex min-h-72 w-full items-center gap-12 border-main-blue/30 border-b px-20 py-12 text-left leading-tight';

const Description = ({ icon, title, theme }: CatalogueItemProps) => (
  <>
    <AppImage asset={icon} className="size-32 text-main-blue" />
    <span className="min-w-0 grow">
      <span className="block font-bold">{title}</span>
      {theme && <span className="block text-14 text-dark-blue/75">#{theme}</span>}
    </span>
  </>
);

import { AppImage } from '@/core/ui/app_image';
import type { ImageAsset } from '@/resources/image_assets';

interface CardButtonProps {
  asset: ImageAsset;
  /** What it does, and to what. */
  label: string;
  /** For a button that switches something on and off. */
  isOn?: boolean;
  onTap: () => void;
}

/** A picture at the side of a food or recipe. */
export const CardButton = ({ asset, label, isOn, onTap }: CardButtonProps) => (
  <button
    type="button"
    className="grid size-48 shrink-0 place-items-center text-readable-blue"
    aria-label={label}
    aria-pressed={isOn}
    onClick={onTap}
  >
    <AppImage asset={asset} className="size-24" />
  </button>
);

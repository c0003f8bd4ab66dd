import { AppImage } from '@/core/ui/app_image';
import type { ImageAsset } from '@/resources/image_assets';

interface ChoiceTileProps {
  icon: ImageAsset;
  label: string;
  isSelected: boolean;
  onTap: () => void;
}

/** One of several things to choose from. */
export const ChoiceTile = ({ icon, label, isSelected, onTap }: ChoiceTileProps) => (
  <button
    type="button"
    className={`flex min-h-120 flex-col items-center justify-center gap-8 rounded-8 p-8 text-center font-semibold text-16 leading-tight ${isSelected ? 'bg-readable-blue text-white' : 'bg-main-blue/15 text-readable-blue'}`}
    aria-pressed={isSelected}
    onClick={onTap}
  >
    <AppImage asset={icon} className="size-40" />
    <span className="w-full hyphens-auto wrap-break-word">{label}</span>
  </button>
);

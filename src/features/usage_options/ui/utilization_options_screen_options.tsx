import { AppImage } from '@/core/ui/app_image';
import type { ImageAsset } from '@/resources/image_assets';

interface UtilizationOptionsScreenOptionsProps {
  icon: ImageAsset;
  label: string;
  isSelected: boolean;
  onTap: () => void;
}

/** A large tile for something that a patient wants help with, or not. */
export function UtilizationOptionsScreenOptions(props: UtilizationOptionsScreenOptionsProps) {
  const { icon, label, isSelected, onTap } = props;
  return (
    <button
      type="button"
      className={`flex min-h-100 w-280 items-center gap-16 rounded-30 px-16 text-left font-semibold text-18 ${isSelected ? 'bg-readable-blue text-white' : 'bg-main-blue/15 text-readable-blue'}`}
      aria-pressed={isSelected}
      onClick={onTap}
    >
      <AppImage asset={icon} className="size-80" />
      {label}
    </button>
  );
}

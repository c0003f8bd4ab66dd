import { AppImage } from '@/core/ui/app_image';
import { FittedText } from '@/core/ui/fitted_text';
import type { ImageAsset } from '@/resources/image_assets';

interface UserProfileUtilizationWidgetProps {
  iconAsset: ImageAsset;
  label: string;
  isSelected: boolean;
  onTap: () => void;
}

/** A tile that switches on or off what a patient wants help with. */
export function UserProfileUtilizationWidget(props: UserProfileUtilizationWidgetProps) {
  const { iconAsset, label, isSelected, onTap } = props;
  return (
    <button
      type="button"
      className={`flex min-h-88 w-100 flex-col items-center justify-center rounded-20 px-4 text-15 ${isSelected ? 'bg-readable-blue text-white' : 'bg-main-blue/15 text-readable-blue'}`}
      aria-pressed={isSelected}
      onClick={onTap}
    >
      <AppImage asset={iconAsset} className="size-48" />
      <FittedText text={label} className="w-full text-center" />
    </button>
  );
}

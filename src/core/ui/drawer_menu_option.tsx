import type { ImageAsset } from '@/resources/image_assets';
import { useLocalizations } from '../domain/use_controller';
import type { TextKey } from '../localization/text_key';
import { AppImage } from './app_image';

interface DrawerMenuOptionProps {
  onTap: () => void;
  iconAsset: ImageAsset;
  labelKey: TextKey;
  disabled: boolean;
}

/** A row of a side panel. */
export function DrawerMenuOption({ onTap, iconAsset, labelKey, disabled }: DrawerMenuOptionProps) {
  const texts = useLocalizations();
  return (
    <button
      type="button"
      className="flex min-h-56 items-center gap-16 py-4 text-left font-semibold text-16 disabled:opacity-30"
      disabled={disabled}
      onClick={onTap}
    >
      <AppImage asset={iconAsset} className={`size-32 ${disabled ? '' : 'text-main-blue'}`} />
      <span className="w-186">{texts.text(labelKey)}</span>
    </button>
  );
}

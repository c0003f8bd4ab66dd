import type { ImageAsset } from '@/resources/image_assets';
import { AppImage } from './app_image';

interface DialogButtonProps {
  text: string;
  icon?: ImageAsset;
  isIconLast?: boolean;
  enabled?: boolean;
  onTap: () => void;
}

/** A button in the last line of a dialog. */
export function DialogButton({ text, icon, isIconLast, enabled = true, onTap }: DialogButtonProps) {
  return (
    <button
      type="button"
      className={`flex min-h-56 items-center gap-8 px-16 font-semibold text-16 text-readable-blue disabled:text-dark-blue/60 ${isIconLast ? 'flex-row-reverse' : ''}`}
      disabled={!enabled}
      onClick={onTap}
    >
      {icon && <AppImage asset={icon} className="size-24" />}
      {text}
    </button>
  );
}

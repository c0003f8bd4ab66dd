import type { ImageAsset } from '@/resources/image_assets';
import { AppImage } from './app_image';

interface LabelizedButtonWidgetProps {
  label: string;
  onTap: () => void;
  iconAsset?: ImageAsset;
  testId?: string;
}

/** A row of the settings that leads somewhere. */
export function LabelizedButtonWidget({ label, onTap, iconAsset, testId }: LabelizedButtonWidgetProps) {
  return (
    <button
      type="button"
      className="flex min-h-56 w-full items-center gap-12 border-main-blue/15 border-b text-left font-semibold text-16"
      data-testid={testId}
      onClick={onTap}
    >
      {iconAsset && <AppImage asset={iconAsset} className="size-24 text-main-blue" />}
      <span className="min-w-0 grow py-8 leading-tight">{label}</span>
      <AppImage asset="assets/images/right-arrow.svg" className="size-24 text-main-blue" />
    </button>
  );
}

import type { ImageAsset } from '@/resources/image_assets';
import { AppImage } from './app_image';

interface InputTriggerWidgetProps {
  /** Opens a picker or a choice. */
  onTap: () => void;
  iconAsset: ImageAsset;
  label: string;
  /** The current value, or what stands in its place. */
  value: string;
  hasValue: boolean;
  hasError: boolean;
}

/** A field of a form whose value is chosen, not typed. */
export function InputTriggerWidget(props: InputTriggerWidgetProps) {
  const { onTap, iconAsset, label, value, hasValue, hasError } = props;
  return (
    <button
      type="button"
      className={`flex min-h-48 w-full items-center gap-8 rounded-20 bg-main-blue/15 px-12 text-14 -outline-offset-2 ${hasError ? 'inset-ring-2 inset-ring-error-red' : ''}`}
      onClick={onTap}
    >
      <AppImage asset={iconAsset} className="size-24 text-main-blue" />
      <span className="text-left text-readable-blue">{label}</span>
      <span className={`grow text-right ${hasValue ? '' : 'text-dark-blue/60'}`}>{value}</span>
    </button>
  );
}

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

/** A field of a form whose value is chosen, not typed. A long one stands below its label. */
export function InputTriggerWidget(props: InputTriggerWidgetProps) {
  const { onTap, iconAsset, label, value, hasValue, hasError } = props;
  return (
    <button
      type="button"
      className={`flex min-h-48 w-full shrink-0 flex-wrap items-center gap-x-8 rounded-20 bg-main-blue/15 px-12 py-8 text-14 leading-tight -outline-offset-2 ${hasError ? 'inset-ring-2 inset-ring-error-red' : ''}`}
      onClick={onTap}
    >
      <span className="flex items-center gap-8 text-left text-readable-blue">
        <AppImage asset={iconAsset} className="size-24 text-main-blue" />
        {label}
      </span>
      <span className={`grow text-right first-letter:uppercase ${hasValue ? '' : 'text-dark-blue/75'}`}>
        {value}
      </span>
    </button>
  );
}

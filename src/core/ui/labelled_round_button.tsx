import type { ImageAsset } from '@/resources/image_assets';
import { AppImage } from './app_image';

interface LabelledRoundButtonProps {
  asset: ImageAsset;
  /** Stands below, as large as the text around it. */
  label: string;
  /** Fill and colour of the picture, as classes. */
  colors?: string;
  isSmall?: boolean;
  /** For a switch whose label stays the same. */
  isOn?: boolean;
  disabled?: boolean;
  onTap: () => void;
}

/** A round button with a word below it, one of a few in a row. */
export function LabelledRoundButton(props: LabelledRoundButtonProps) {
  const { asset, label, isSmall, isOn, disabled, onTap } = props;
  const { colors = 'bg-main-blue/15 text-readable-blue' } = props;
  return (
    <button
      type="button"
      className="min-w-0 text-center font-semibold leading-tight disabled:opacity-40"
      aria-pressed={isOn}
      disabled={disabled}
      onClick={onTap}
    >
      <span
        className={`mx-auto grid place-items-center ${isSmall ? 'mb-4 size-48 rounded-48' : 'mb-8 size-64 rounded-64'} ${colors}`}
      >
        <AppImage asset={asset} className={isSmall ? 'size-24' : 'size-32'} />
      </span>
      {label}
    </button>
  );
}

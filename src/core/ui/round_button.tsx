import type { ImageAsset } from '@/resources/image_assets';
import { AppImage } from './app_image';

interface RoundButtonProps {
  asset: ImageAsset;
  /** What it does, for those who can't see the picture. */
  label: string;
  onTap: () => void;
  /** A switch that is on is filled. */
  isOn?: boolean;
  /** Fill and colour of the picture, as classes. */
  colors?: string;
  testId?: string;
}

/** A round button with a picture, as it stands in the corners of bars and panels. */
export function RoundButton(props: RoundButtonProps) {
  const { asset, label, onTap, isOn, testId, colors = 'bg-main-blue/15 text-readable-blue' } = props;
  return (
    <button
      type="button"
      className={`grid size-48 shrink-0 place-items-center rounded-48 ${isOn ? 'bg-readable-blue text-white' : colors}`}
      aria-label={label}
      aria-pressed={isOn}
      data-testid={testId}
      onClick={onTap}
    >
      <AppImage asset={asset} className="size-32" />
    </button>
  );
}

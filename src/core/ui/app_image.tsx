import type { ImageAsset } from '@/resources/image_assets';

interface AppImageProps {
  asset: ImageAsset;
  /** Size and tint, such as "size-32 text-main-blue". */
  className?: string;
  /** What the picture says; left out where a text beside it says the same. */
  label?: string;
}

export function AppImage({ asset, className, label }: AppImageProps) {
  return (
    <svg
      className={`shrink-0 ${className ?? ''}`}
      role={label ? 'img' : undefined}
      aria-label={label}
      aria-hidden={label ? undefined : true}
      data-testid={asset}
    >
      <use href={`${import.meta.env.IMAGES}#${asset}`} />
    </svg>
  );
}

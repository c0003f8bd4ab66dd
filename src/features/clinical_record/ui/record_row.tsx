import { AppImage } from '@/core/ui/app_image';
import type { ImageAsset } from '@/resources/image_assets';

interface RecordRowProps {
  icon: ImageAsset;
  /** Fill and colour of the round picture, as classes. */
  colors: string;
  title: string;
  subtitle: string;
  /** Without it there is nothing more to see. */
  onTap?: () => void;
}

/** An entry of the record with two lines. */
export function RecordRow({ icon, colors, title, subtitle, onTap }: RecordRowProps) {
  const content = (
    <>
      <span className={`grid size-48 shrink-0 place-items-center rounded-48 ${colors}`}>
        <AppImage asset={icon} className="size-28" />
      </span>
      <span className="min-w-0">
        <span className="block font-semibold text-16 wrap-anywhere">{title}</span>
        <span className="block text-14 text-dark-blue/75">{subtitle}</span>
      </span>
    </>
  );
  const className = 'flex w-full items-center gap-12 py-8 text-left';
  return onTap ? (
    <button type="button" className={className} onClick={onTap}>
      {content}
    </button>
  ) : (
    <div className={className}>{content}</div>
  );
}

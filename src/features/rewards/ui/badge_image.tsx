import { AppImage } from '@/core/ui/app_image';
import { AuthorizedImage } from '@/core/ui/authorized_image';
import { badgeImageAddress } from '../domain/badge_image';

interface BadgeImageProps {
  imageName: string | null;
  size: number;
}

/** A badge's round picture; a trophy for one without. */
export function BadgeImage({ imageName, size }: BadgeImageProps) {
  const address = badgeImageAddress(imageName);
  const trophy = <AppImage asset="assets/images/trophy.svg" className="size-full p-[20%] text-main-blue" />;
  const edge = `calc(var(--unit) * ${size})`;
  return (
    <div className="shrink-0 overflow-hidden rounded-full bg-white" style={{ width: edge, height: edge }}>
      {address ? (
        <AuthorizedImage path={address} size={size} fit="cover" isPublic errorPlaceholder={trophy} />
      ) : (
        trophy
      )}
    </div>
  );
}

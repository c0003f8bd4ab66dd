import { AppImage } from '@/core/ui/app_image';
import { CircleAuthorizedImage } from '@/core/ui/authorized_image';

interface SharedListAvatarWidgetProps {
  onTap: () => void;
  /** Paths on the server, one for each person. */
  imageUrls: readonly (string | null)[];
  label: string;
  /** A third face stands in place of "+1". */
  showsThirdFace?: boolean;
}

/** Who has got something: leads to the whole list. */
export function SharedListAvatarWidget(props: SharedListAvatarWidgetProps) {
  const { onTap, label, ...faces } = props;
  return (
    <button
      type="button"
      className="flex min-h-48 w-full items-center justify-between gap-12 text-readable-blue"
      onClick={onTap}
    >
      <span className="flex items-center gap-8 font-semibold">
        <AppImage asset="assets/images/share.svg" className="size-24" />
        {label}
      </span>
      <AvatarsWidget {...faces} />
    </button>
  );
}

type AvatarsWidgetProps = Pick<SharedListAvatarWidgetProps, 'imageUrls' | 'showsThirdFace'>;

/** The first faces, and how many there are besides. */
export function AvatarsWidget({ imageUrls, showsThirdFace = false }: AvatarsWidgetProps) {
  const shownAvatars = showsThirdFace && imageUrls.length === 3 ? 3 : 2;
  const others = imageUrls.length - shownAvatars;
  return (
    <span className="flex items-center gap-4">
      {imageUrls.slice(0, shownAvatars).map((path, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: several people can lack a picture.
        <CircleAuthorizedImage key={index} path={path} size={32} />
      ))}
      {others > 0 && (
        <span className="grid size-32 place-items-center rounded-32 bg-main-blue/15 font-bold text-12">
          +{others}
        </span>
      )}
    </span>
  );
}

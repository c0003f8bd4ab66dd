import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppImage } from '@/core/ui/app_image';
import { AuthorizedImage } from '@/core/ui/authorized_image';
import { HelpVideoDialog, helpVideoOptions } from '@/core/ui/help_video.dialog';
import { LoadingLocalizedErrorMessage } from '@/core/ui/loading_error_message';
import { LoadingIndicator } from '@/core/ui/loading_indicator';

interface HelpVideoThumbnailProps {
  /** Either kind of help video. */
  video: { readonly imageThumbnail: string | null; readonly videoUrl: string | null };
}

/** The picture of a video: a tap plays it. */
export function HelpVideoThumbnail({ video: { imageThumbnail, videoUrl } }: HelpVideoThumbnailProps) {
  const texts = useLocalizations();
  if (!videoUrl) return <LoadingLocalizedErrorMessage />;
  const play = () =>
    void rootNavigator.showDialog(() => <HelpVideoDialog videoUrl={videoUrl} />, helpVideoOptions);
  return (
    <button
      type="button"
      className="relative grid aspect-video w-320 max-w-full place-items-center overflow-hidden rounded-20 bg-dark-blue/15 landscape:w-140"
      aria-label={texts.text('helpMaterialScreen.play')}
      onClick={play}
    >
      <AuthorizedImage
        path={imageThumbnail}
        isPublic
        frameBuilder={(image, isLoaded) => (
          <span className="absolute inset-0 grid [&>img]:size-full [&>img]:object-cover!">
            {image}
            {!isLoaded && <LoadingIndicator className="absolute inset-0" />}
          </span>
        )}
        errorPlaceholder={<LoadingLocalizedErrorMessage />}
      />
      <span className="relative grid size-64 place-items-center rounded-64 bg-black/54 text-white landscape:size-40">
        <AppImage asset="assets/images/icon-play.svg" className="size-32 landscape:size-20" />
      </span>
    </button>
  );
}

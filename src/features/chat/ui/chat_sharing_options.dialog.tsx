import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { useRoute } from '@/core/navigation/route_context';
import { AppImage } from '@/core/ui/app_image';
import type { ImageAsset } from '@/resources/image_assets';

export type SharingOption = 'file' | 'photos' | 'camera';

const options: readonly { option: SharingOption; label: TextKey; icon: ImageAsset }[] = [
  { option: 'file', label: 'chatScreen.sharingOptions.file', icon: 'assets/images/file.svg' },
  { option: 'photos', label: 'chatScreen.sharingOptions.photos', icon: 'assets/images/photos.svg' },
  { option: 'camera', label: 'chatScreen.sharingOptions.camera', icon: 'assets/images/camera.svg' },
];

/** Asks what to send; closes with it. */
export function ChatSharingOptionsDialog() {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <section className="absolute inset-x-0 bottom-0 flex flex-col rounded-t-30 bg-white px-20 pt-20 pb-safe-16">
      <h2 className="sr-only">{texts.text('chatScreen.attach')}</h2>
      {options.map(({ option, label, icon }) => (
        <button
          key={option}
          type="button"
          className="flex min-h-56 items-center gap-16 text-left text-18"
          onClick={() => route.close(option)}
        >
          <AppImage asset={icon} className="size-28 text-readable-blue" />
          {texts.text(label)}
        </button>
      ))}
      <button
        type="button"
        className="min-h-56 font-semibold text-18 text-readable-blue"
        onClick={() => route.close()}
      >
        {texts.text('chatScreen.sharingOptions.cancel')}
      </button>
    </section>
  );
}

import { useConnectivity } from '@/core/connectivity/use_connectivity';
import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';

/** Stands at the top while the phone has no network. */
export function OfflineIndicator() {
  const texts = useLocalizations();
  if (useConnectivity()) return null;
  return (
    <p
      className="flex min-h-30 shrink-0 items-center justify-center gap-8 bg-alert font-semibold text-14 text-white"
      role="status"
    >
      <AppImage asset="assets/images/error.svg" className="size-22" />
      {texts.text('homeDrawer.offlineMessage')}
    </p>
  );
}

import type { InstancesModel } from '@/core/configuration/server_config.model';
import { AppImage } from '@/core/ui/app_image';

/** Whose server it is. */
export function LoginScreenFooter({ instance }: { instance: InstancesModel | undefined }) {
  return (
    <footer className="mt-auto flex flex-col items-center gap-12 pt-20">
      <AppImage asset="assets/images/institution-logo.svg" className="h-30 w-140" />
    </footer>
  );
}

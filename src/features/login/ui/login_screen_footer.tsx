import type { InstancesModel } from '@/core/configuration/server_config.model';
import { AppImage } from '@/core/ui/app_image';
import { AuthorizedImage } from '@/core/ui/authorized_image';
import { PoweredByText } from '@/core/ui/powered_by_text';

/** Says whose server it is. */
export function LoginScreenFooter({ instance }: { instance: InstancesModel | undefined }) {
  const ownLogo = <AppImage asset="assets/images/institution-logo.svg" className="size-30" />;
  return (
    <footer className="mt-auto flex flex-col items-center gap-12 pt-20">
      {instance?.logo ? (
        <AuthorizedImage path={instance.logo} size={140} errorPlaceholder={ownLogo} label={instance.name} />
      ) : (
        ownLogo
      )}
      <PoweredByText />
    </footer>
  );
}

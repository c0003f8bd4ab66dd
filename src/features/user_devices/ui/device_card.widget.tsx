import { useLocalizations } from '@/core/domain/use_controller';
import { sessionManager } from '@/core/session/session_manager';
import { AuthorizedImage } from '@/core/ui/authorized_image';
import type { MeasurementDeviceModel } from '@/models/measurement_device.model';

/** The server asks for the session's fields with each picture. The device's path has a query already. */
function imagePath({ modelImage }: MeasurementDeviceModel, language: string) {
  const { profile, idInstitution } = sessionManager.credentials;
  const fields = new URLSearchParams({
    profile: profile ?? '',
    idInstitution: `[${idInstitution}]`,
    language,
  });
  return `${modelImage}&${fields}`;
}

export function DeviceCardWidget({ device }: { device: MeasurementDeviceModel }) {
  const { currentLanguage } = useLocalizations();
  return (
    <li className="flex min-h-80 items-center gap-16 border-dark-blue/15 border-b">
      <AuthorizedImage path={imagePath(device, currentLanguage)} size={64} fit="cover" prefixBaseUrl />
      <span className="min-w-0 font-semibold text-16 wrap-anywhere">{device.modelName}</span>
    </li>
  );
}

import { modelImagePath } from '@/bluetooth/model_image';
import { useLocalizations } from '@/core/domain/use_controller';
import { AuthorizedImage } from '@/core/ui/authorized_image';
import type { MeasurementDeviceModel } from '@/models/measurement_device.model';

export function DeviceCardWidget({ device }: { device: MeasurementDeviceModel }) {
  const { currentLanguage } = useLocalizations();
  return (
    <li className="flex min-h-80 items-center gap-16 border-dark-blue/15 border-b">
      <AuthorizedImage path={modelImagePath(device, currentLanguage)} size={64} fit="cover" prefixBaseUrl />
      <span className="min-w-0 font-semibold text-16 wrap-anywhere">{device.modelName}</span>
    </li>
  );
}

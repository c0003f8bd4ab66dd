import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppImage } from '@/core/ui/app_image';
import { MeasurementController } from '../domain/measurement.controller';
import { UnsentReadingsController } from '../domain/unsent_readings.controller';

/** Tells a patient that their carers don't know yet what they have measured, and leads to where it is sent. */
export function UnsentReadingsLink() {
  const texts = useLocalizations();
  useController(getIt(MeasurementController));
  const { count } = useController(getIt(UnsentReadingsController));
  if (count === 0) return null;
  return (
    <button
      type="button"
      className="mx-20 mt-20 flex min-h-48 items-center gap-12 rounded-16 bg-white p-16 text-left font-semibold text-alert shadow-md"
      onClick={() => void rootNavigator.pushNamed('/measurement_screen')}
    >
      <AppImage asset="assets/images/error.svg" className="size-24 shrink-0" />
      {texts.counted('summaryTab.unsentMeasurements', count, { measurementCount: count })}
    </button>
  );
}

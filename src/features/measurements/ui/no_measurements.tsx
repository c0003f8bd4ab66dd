import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { sessionManager } from '@/core/session/session_manager';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { AppImage } from '@/core/ui/app_image';

/** Tells how to begin. */
export function NoMeasurements({ hasDevices }: { hasDevices: boolean }) {
  const texts = useLocalizations();
  const own = hasDevices ? 'noMeasurements' : 'noMeasurementsNoDevices';
  return (
    <div className="flex h-full flex-col items-center gap-20 overflow-y-auto px-20 py-48">
      <span className="grid size-140 shrink-0 place-items-center rounded-140 bg-main-blue/10 text-main-blue/60">
        <AppImage asset="assets/images/home-measurements.svg" className="size-88" />
      </span>
      <p className="text-center">
        {texts.text(`summaryTab.${sessionManager.selectedPatient ? 'noMeasurementsPatient' : own}`)}
      </p>
      {hasDevices && (
        <AppButtonWidget
          text={texts.text('summaryTab.addMeasurement')}
          onTap={() => rootNavigator.pushNamed('/measurement_screen')}
        />
      )}
    </div>
  );
}

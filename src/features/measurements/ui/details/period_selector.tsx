import { useLocalizations } from '@/core/domain/use_controller';
import { TurnArrow } from '@/core/ui/turn_arrow';
import { useSwipe } from '@/core/ui/use_swipe';
import * as Utils from '@/utils/utils';
import type { MeasurementDetailsController } from '../../domain/history/measurement_details.controller';

interface PeriodSelectorProps {
  title: string;
  hasEarlier: boolean;
  hasLater: boolean;
  onEarlier: () => void;
  onLater: () => void;
}

/** Names what is shown, between the ways to what was before and after. */
export function PeriodSelector({ title, hasEarlier, hasLater, onEarlier, onLater }: PeriodSelectorProps) {
  const texts = useLocalizations();
  return (
    <div className="flex items-center justify-between px-16">
      <TurnArrow isShown={hasEarlier} label={texts.text('measurementHistory.earlier')} onTap={onEarlier} />
      <h2 className="text-center font-semibold text-18 text-readable-blue" aria-live="polite">
        {title}
      </h2>
      <TurnArrow
        isShown={hasLater}
        isForward
        label={texts.text('measurementHistory.later')}
        onTap={onLater}
      />
    </div>
  );
}

export function DateSelector({ controller }: { controller: MeasurementDetailsController }) {
  const texts = useLocalizations();
  return (
    <PeriodSelector
      title={Utils.getWeekSelectorString(controller.startDay, controller.endDay, texts)}
      hasEarlier={controller.weekSelectorRewindArrowEnabled}
      hasLater={controller.weekSelectorForwardArrowEnabled}
      onEarlier={() => controller.selectPreviousDates()}
      onLater={() => controller.selectNextDates()}
    />
  );
}

/** A swipe does what the arrows do, as long as they are there. */
export const usePeriodSwipe = (controller: MeasurementDetailsController) =>
  useSwipe({
    onForward: () => controller.weekSelectorForwardArrowEnabled && controller.selectNextDates(),
    onBack: () => controller.weekSelectorRewindArrowEnabled && controller.selectPreviousDates(),
  });

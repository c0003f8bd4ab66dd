import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppImage } from '@/core/ui/app_image';
import { ParameterSelectionDialog } from '@/core/ui/parameter_selection.dialog';
import { RoundButton } from '@/core/ui/round_button';
import {
  DisplayMode,
  type MeasurementDetailsController,
} from '../../domain/history/measurement_details.controller';
import { timeFormats } from '../../domain/history/period';

/** Chooses how long a period is, and whether it is shown as a chart, in numbers or as a calendar. */
export function DisplayWidget({ controller }: { controller: MeasurementDetailsController }) {
  const texts = useLocalizations();
  const { displayMode, lastMeasurement } = controller;
  const isSleep = lastMeasurement.isNight;

  const modeButton = (mode: DisplayMode, asset: 'insert-chart' | 'calendar', label: string) => (
    <span className="rounded-48 border-4 border-white bg-white">
      <RoundButton
        asset={`assets/images/${asset}.svg`}
        label={label}
        isOn={displayMode === mode}
        onTap={() => controller.toggleDisplayMode(displayMode === mode ? DisplayMode.graph : mode)}
      />
    </span>
  );
  return (
    <div className="absolute inset-x-20 -top-28 flex items-center gap-4">
      {!isSleep && <PeriodChip controller={controller} />}
      <span className="grow" />
      {!isSleep &&
        modeButton(DisplayMode.statistic, 'insert-chart', texts.text('measurementHistory.statistics'))}
      {modeButton(DisplayMode.calendar, 'calendar', texts.text('measurementHistory.calendar'))}
    </div>
  );
}

/** A calendar always shows a month. */
function PeriodChip({ controller }: { controller: MeasurementDetailsController }) {
  const texts = useLocalizations();
  const { timeFormat, displayMode } = controller;
  const title = texts.text(`measurementHistory.${timeFormat}`);

  const choose = () =>
    void rootNavigator.showDialog(
      () => (
        <ParameterSelectionDialog
          title={title}
          options={timeFormats.map((format) => texts.text(`measurementHistory.${format}`))}
          initialIndex={timeFormats.indexOf(timeFormat)}
          onSelected={(index) => controller.setGraphTimeFormat(timeFormats[index])}
        />
      ),
      { transition: 'panel' },
    );

  return (
    <span className="rounded-20 border-4 border-white bg-white">
      <button
        type="button"
        className="flex min-h-48 items-center gap-8 rounded-16 bg-main-blue/15 px-16 font-semibold text-readable-blue disabled:text-readable-blue/40"
        disabled={displayMode === DisplayMode.calendar}
        onClick={choose}
      >
        {title}
        <AppImage asset="assets/images/down-arrow.svg" className="size-20" />
      </button>
    </span>
  );
}

import {
  addMonths,
  eachDayOfInterval,
  endOfWeek,
  getISODay,
  isSameDay,
  isSameMonth,
  isToday,
  startOfWeek,
  subMonths,
} from 'date-fns';
import { useLocalizations } from '@/core/domain/use_controller';
import { useSwipe } from '@/core/ui/use_swipe';
import type { MeasurementModel } from '@/models/measurement.model';
import * as Utils from '@/utils/utils';
import { byDay } from '../../domain/history/measured_values';
import type { MeasurementDetailsController } from '../../domain/history/measurement_details.controller';
import { PeriodSelector } from './period_selector';

/** A month, with a dot on each day on which something was measured. A tap shows only that day. */
export function CalendarWidget({ controller }: { controller: MeasurementDetailsController }) {
  const texts = useLocalizations();
  const { startDay, endDay, weekSelectorRewindArrowEnabled, calendarForwardArrowEnabled } = controller;
  const weeks = { start: startOfWeek(startDay), end: endOfWeek(endDay) };
  const days = eachDayOfInterval(weeks);
  const measuredDays = byDay(controller.measurements);

  const showEarlier = () =>
    weekSelectorRewindArrowEnabled && controller.onCalendarPageChanged(subMonths(startDay, 1));
  const showLater = () =>
    calendarForwardArrowEnabled && controller.onCalendarPageChanged(addMonths(startDay, 1));
  const swipe = useSwipe({ onForward: showLater, onBack: showEarlier });

  return (
    <section className="touch-pan-y" {...swipe}>
      <PeriodSelector
        title={Utils.getMonthAndYear(startDay, texts)}
        hasEarlier={weekSelectorRewindArrowEnabled}
        hasLater={calendarForwardArrowEnabled}
        onEarlier={showEarlier}
        onLater={showLater}
      />
      <div className="grid grid-cols-7 px-12 pt-12 pb-8 text-center">
        {days.slice(0, 7).map((day) => (
          <span key={day.getTime()} className="h-32 font-semibold text-15 text-readable-blue">
            {Utils.getWeekdayString(getISODay(day), texts)}
          </span>
        ))}
        {days.map((day) => (
          <CalendarDay
            key={day.getTime()}
            day={day}
            measurements={measuredDays.find((each) => isSameDay(each.day, day))?.measurements ?? []}
            controller={controller}
          />
        ))}
      </div>
    </section>
  );
}

interface CalendarDayProps {
  day: Date;
  measurements: readonly MeasurementModel[];
  controller: MeasurementDetailsController;
}

const stateNames = ['good', 'alert', 'critical'] as const;

function CalendarDay({ day, measurements, controller }: CalendarDayProps) {
  const texts = useLocalizations();
  const isOfMonth = isSameMonth(day, controller.startDay);
  const isSelected = isOfMonth && controller.isDaySelected && isSameDay(day, controller.focusedDay);
  // One bad value must not hide behind good ones of the same day.
  const worstState = Math.max(...measurements.map(({ state }) => state));
  const judgement =
    measurements.length > 0 ? `, ${texts.text(`summaryTab.${stateNames[worstState] ?? 'critical'}`)}` : '';
  return (
    <button
      type="button"
      className={`relative grid h-48 place-items-center text-16 disabled:text-dark-blue/60 ${isToday(day) ? 'font-bold' : 'font-semibold'}`}
      aria-label={Utils.getMeasurementDateString(day, texts) + judgement}
      aria-pressed={isSelected}
      disabled={!isOfMonth}
      onClick={() => controller.onCalendarDaySelected(day)}
    >
      {measurements.length > 0 && (
        <span
          className="absolute top-6 left-6 size-8 rounded-8"
          style={{ backgroundColor: Utils.getColorByState(worstState).css }}
        />
      )}
      {String(day.getDate()).padStart(2, '0')}
      {isSelected && <span className="absolute bottom-6 h-2 w-24 bg-main-blue" />}
    </button>
  );
}

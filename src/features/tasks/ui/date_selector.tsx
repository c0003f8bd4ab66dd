import { useLocalizations } from '@/core/domain/use_controller';
import type { AppLocalizations } from '@/core/localization/app_localizations';
import { announce } from '@/core/ui/announcer';
import { AppImage } from '@/core/ui/app_image';
import { FittedText } from '@/core/ui/fitted_text';
import { useSwipe } from '@/core/ui/use_swipe';
import * as Utils from '@/utils/utils';
import type { TaskController } from '../domain/task.controller';

interface DateSelectorProps {
  controller: TaskController;
  /** Receives the position of another day than the selected one. */
  onSelected: (day: number) => void;
}

/** The week and its days. A swipe to either side, or an arrow, leads to the next week or the one before. */
export function DateSelector({ controller, onSelected }: DateSelectorProps) {
  const texts = useLocalizations();
  const swipe = useSwipe({
    onForward: () => changeWeek(controller, true, texts),
    onBack: () => changeWeek(controller, false, texts),
  });
  return (
    <div className="flex touch-pan-y flex-col items-center gap-8" {...swipe}>
      <WeekSelector controller={controller} />
      <div className="flex gap-2">
        {controller.weekDays.map((day, index) => (
          <DayCell
            key={day.getTime()}
            day={day}
            isSelected={index === controller.selectedDayIndex}
            hasTasks={controller.hasTaskOnGivenDay(index)}
            onTap={() => onSelected(index)}
          />
        ))}
      </div>
    </div>
  );
}

const weekTitle = ({ weekDays }: TaskController, texts: AppLocalizations) =>
  Utils.getWeekSelectorString(weekDays[0], weekDays[weekDays.length - 1], texts);

function changeWeek(controller: TaskController, isToNext: boolean, texts: AppLocalizations) {
  if (isToNext) controller.selectNextWeek();
  else controller.selectPreviousWeek();
  announce(weekTitle(controller, texts));
}

/** The days that the week has, between the arrows to the weeks beside it. */
export function WeekSelector({ controller }: { controller: TaskController }) {
  const texts = useLocalizations();
  const arrow = (label: string, isToNext: boolean) => (
    <button
      type="button"
      className="grid size-48 shrink-0 place-items-center text-readable-blue"
      aria-label={label}
      onClick={() => changeWeek(controller, isToNext, texts)}
    >
      <AppImage asset="assets/images/left-arrow.svg" className={`size-24 ${isToNext ? 'rotate-180' : ''}`} />
    </button>
  );
  return (
    <div className="flex items-center">
      {arrow(texts.text('tasksTab.previousWeek'), false)}
      <h2 className="text-center font-semibold text-18 text-alt-dark-blue">{weekTitle(controller, texts)}</h2>
      {arrow(texts.text('tasksTab.nextWeek'), true)}
    </div>
  );
}

interface DayCellProps {
  day: Date;
  isSelected: boolean;
  hasTasks: boolean;
  onTap: () => void;
}

function DayCell({ day, isSelected, hasTasks, onTap }: DayCellProps) {
  const texts = useLocalizations();
  return (
    <button
      type="button"
      className={`relative min-h-48 w-46 py-2 text-16 leading-tight first:rounded-l-[calc(var(--unit)*10)] last:rounded-r-[calc(var(--unit)*10)] ${isSelected ? 'bg-readable-blue text-white' : 'bg-main-blue/15 text-readable-blue'}`}
      aria-pressed={isSelected}
      onClick={isSelected ? undefined : onTap}
    >
      <FittedText text={Utils.getWeekdayString(day.getDay() || 7, texts)} />
      <span className="block font-semibold">{day.getDate()}</span>
      {hasTasks && (
        <AppImage
          asset="assets/images/day-selector-corner.svg"
          className={`absolute top-0 right-0 size-10 ${isSelected ? 'text-white' : 'text-alt-dark-blue'}`}
          label={texts.text('tasksTab.hasTasks')}
        />
      )}
    </button>
  );
}

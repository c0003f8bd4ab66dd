import { useState } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { PullToRefresh } from '@/core/ui/pull_to_refresh';
import { useKeptScroll } from '@/core/ui/use_kept_scroll';
import { ReminderCard } from '@/features/reminders/ui/reminder_card';
import type { TaskModel } from '@/models/task.model';
import * as Utils from '@/utils/utils';
import { occurrenceKey, reminderKey } from '../domain/occurrence';
import { TaskController } from '../domain/task.controller';
import { DateSelector, WeekSelector } from './date_selector';
import { DaySummary } from './day_summary';
import { FilterTasks } from './filter_tasks';
import { IncompleteNotice } from './incomplete_notice';
import { ListAge } from './list_age';
import { NoTasks, NoTasksToday } from './no_tasks';
import { TaskCardWidget } from './task_card.widget';

const fadeMs = 300;

/** What somebody has to do: how far today is, the week, and the tasks and reminders of the chosen day. */
export function TasksTab() {
  const controller = useController(getIt(TaskController));
  const scroller = useKeptScroll();
  const { viewState, userHasNoTasks, userHasNoReminders, isCurrentWeek, isIncomplete } = controller;
  if (viewState === ViewState.busy) return <LoadingIndicator />;
  const isEmpty = userHasNoTasks && userHasNoReminders && isCurrentWeek && !isIncomplete;
  const refresh = () => void controller.getTasks().catch(Utils.logFailure);
  return (
    <PullToRefresh onRefresh={refresh} scroller={scroller}>
      {viewState === ViewState.error ? (
        // Without a network, this week may be there still when the next one can't be.
        <div className="flex flex-col items-center pt-20">
          <WeekSelector controller={controller} />
          <LoadingFailure onRetry={refresh} />
        </div>
      ) : isEmpty ? (
        <NoTasks />
      ) : (
        <Week controller={controller} />
      )}
    </PullToRefresh>
  );
}

function Week({ controller }: { controller: TaskController }) {
  const { isFading, fadeTo } = useFade((day) => controller.setSelectedDay(day));
  return (
    <div className="flex flex-col pt-20 pb-32">
      {controller.isIncomplete && <IncompleteNotice className="pb-20" />}
      <Today controller={controller} />
      <div className="mx-auto my-20 h-8 w-full bg-main-blue/15" />
      <div className={`flex flex-col gap-16 transition-opacity duration-300 ${isFading ? 'opacity-0' : ''}`}>
        <DateSelector controller={controller} onSelected={fadeTo} />
        <SelectedDay controller={controller} />
      </div>
    </div>
  );
}

function Today({ controller }: { controller: TaskController }) {
  const { dayTasks, numberOfDayTasksToDo, isTodayIncomplete } = controller;
  // Nobody knows whether that was everything.
  if (isTodayIncomplete && numberOfDayTasksToDo === 0) return null;
  return dayTasks.length > 0 ? <DaySummary controller={controller} /> : <NoTasksToday />;
}

/** The day's plan fades out before that of another day fades in. */
function useFade(select: (day: number) => void) {
  const [isFading, setFading] = useState(false);
  function fadeTo(day: number) {
    setFading(true);
    setTimeout(() => {
      select(day);
      setFading(false);
    }, fadeMs);
  }
  return { isFading, fadeTo };
}

function SelectedDay({ controller }: { controller: TaskController }) {
  const texts = useLocalizations();
  const canFilter = sessionManager.selectedPatient && !sessionManager.hasProfile(['SUP', 'VOL']);
  return (
    <div className="flex flex-col gap-16 px-16">
      <ListAge listedAt={controller.listedAt} />
      {canFilter && <FilterTasks controller={controller} />}
      {!controller.isSelectedDayKnown ? (
        <LoadingFailure
          onRetry={() => void controller.getTasks().catch(Utils.logFailure)}
          className="pt-20"
        />
      ) : (
        controller.isSelectedDayTaskListEmpty &&
        !controller.isIncomplete && <NextTask date={controller.getDayOfNextTask} />
      )}
      <TaskList tasks={controller.getTasksForSelectedDay({ executed: false })} />
      {controller.remindersForSelectedDay.map((reminder) => (
        <ReminderCard key={reminderKey(reminder)} reminder={reminder} day={controller.selectedDate} />
      ))}
      {controller.numberOfExecutedTasksOnSelectedDay > 0 && (
        <>
          <h2 className="font-semibold text-16">{texts.text('tasksTab.completedTasks')}</h2>
          <TaskList tasks={controller.getTasksForSelectedDay({ executed: true })} />
        </>
      )}
    </div>
  );
}

const TaskList = ({ tasks }: { tasks: readonly TaskModel[] }) =>
  tasks.map((task) => <TaskCardWidget key={occurrenceKey(task)} task={task} />);

function NextTask({ date }: { date: Date | null }) {
  const texts = useLocalizations();
  if (!date) return null;
  return (
    <p className="text-center text-16">
      {texts.text('tasksTab.nextTask')} {Utils.getNextTaskTimeString(date, texts)}
    </p>
  );
}

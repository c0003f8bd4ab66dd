import { useContext } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useController } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { PullToRefresh } from '@/core/ui/pull_to_refresh';
import { useKeptScroll } from '@/core/ui/use_kept_scroll';
import { MeasurementController } from '@/features/measurements/domain/measurement.controller';
import { LastMeasurementsSection } from '@/features/measurements/ui/last_measurements_section';
import { NoMeasurements } from '@/features/measurements/ui/no_measurements';
import { TaskController } from '@/features/tasks/domain/task.controller';
import { NextTasksSection } from '@/features/tasks/ui/next_tasks_section';
import * as Utils from '@/utils/utils';
import { TabType } from '../domain/tab_type';
import { PatientDetailsContext } from './patient_details_context';

/** How a carer's patient is doing today. */
export function PatientSummaryTab() {
  const details = useContext(PatientDetailsContext)!;
  const measurements = useController(getIt(MeasurementController));
  const tasks = useController(getIt(TaskController));
  const scroller = useKeptScroll();
  const sources = [measurements, tasks];
  if (sources.some(({ viewState }) => viewState === ViewState.busy)) return <LoadingIndicator />;

  function refresh() {
    measurements.loadData().catch(Utils.logFailure);
    tasks.getTasks({ updateFromSummary: true }).catch(Utils.logFailure);
  }

  const hasNothing = sources.every(({ viewState }) => viewState === ViewState.error);
  const hasNoTasks = tasks.dayTasks.length === 0 && !tasks.isTodayIncomplete;
  const isEmpty = measurements.isMeasurementListEmpty && hasNoTasks && tasks.viewState !== ViewState.error;
  return (
    <PullToRefresh onRefresh={refresh} scroller={scroller}>
      {hasNothing ? (
        <LoadingFailure onRetry={refresh} />
      ) : isEmpty ? (
        <NoMeasurements hasDevices={measurements.hasDevices} />
      ) : (
        <div className="flex flex-col gap-24 p-20">
          <LastMeasurementsSection onSeeAll={() => details.selectTab(TabType.health)} />
          <NextTasksSection onSeeAll={() => details.selectTab(TabType.tasks)} />
        </div>
      )}
    </PullToRefresh>
  );
}

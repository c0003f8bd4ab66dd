import { useEffect } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { PullToRefresh } from '@/core/ui/pull_to_refresh';
import * as Utils from '@/utils/utils';
import type { ActivityModel } from '../data/activity.model';
import { ActivitiesController } from '../domain/activities.controller';
import { ActivityCardTypeEnum, ActivityCardWidget } from './activity_card.widget';

/** What the patient has sent of their exercise lately. */
export function ActivitiesTabScreen() {
  const controller = useController(getIt(ActivitiesController));
  const { viewState, activities } = controller;
  const refresh = () => void controller.getActivities().catch(Utils.logFailure);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the tab appears.
  useEffect(refresh, []);
  if (viewState === ViewState.busy) return <LoadingIndicator />;
  return (
    <PullToRefresh onRefresh={refresh}>
      {viewState === ViewState.error ? (
        <LoadingFailure onRetry={refresh} />
      ) : activities.length > 0 ? (
        <Activities activities={activities} />
      ) : (
        <NoActivities />
      )}
    </PullToRefresh>
  );
}

const Activities = ({ activities }: { activities: readonly ActivityModel[] }) => (
  <ul className="flex flex-col gap-10 p-20">
    {activities.map((activity, position) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: two can be alike.
      <li key={position}>
        <ActivityCardWidget type={ActivityCardTypeEnum.list} activity={activity} />
      </li>
    ))}
  </ul>
);

function NoActivities() {
  const texts = useLocalizations();
  return (
    <div className="grid gap-12 px-20 pt-48 text-center">
      <h2 className="font-semibold">{texts.text('activitiesTab.noActivities')}</h2>
      <p>{texts.text('activitiesTab.noActivitiesLong')}</p>
    </div>
  );
}

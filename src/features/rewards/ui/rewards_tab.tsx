import { useEffect } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { FadeTransitionWidget, ShakeTransitionWidget } from '@/core/ui/animations';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { PullToRefresh } from '@/core/ui/pull_to_refresh';
import { SectionHeader } from '@/core/ui/section_header';
import * as Utils from '@/utils/utils';
import type { ProgressiveBadge, TaskBadgeItem } from '../data/badge.model';
import { RewardsController } from '../domain/rewards.controller';
import { CardProgressiveBadgeWidget } from './card_progressive_badge.widget';
import { CardTaskBadgeWidget } from './card_task_badge.widget';
import { openAllBadges } from './open_badges';

/** What the patient has earned with the tasks of the care plan. */
export function RewardsTabScreen() {
  const controller = useController(getIt(RewardsController));
  const { viewState, coins, progressiveBadges, taskBadges } = controller;
  // Whoever comes back from a task sees what it has earned.
  useEffect(() => void controller.load().catch(Utils.logFailure), [controller]);
  const load = () => void controller.load().catch(Utils.logFailure);
  if (viewState === ViewState.busy) return <LoadingIndicator />;
  return (
    <PullToRefresh onRefresh={load}>
      <div className="flex flex-col gap-24 overflow-x-clip p-20">
        {viewState === ViewState.error && <LoadingFailure onRetry={load} className="" />}
        {coins !== null && <Coins coins={coins} />}
        {progressiveBadges && (
          <>
            <ProgressiveBadges badges={progressiveBadges} />
            <TaskBadges categories={taskBadges} />
          </>
        )}
      </div>
    </PullToRefresh>
  );
}

function Coins({ coins }: { coins: number }) {
  const texts = useLocalizations();
  return (
    <ShakeTransitionWidget>
      <section className="flex items-center justify-between gap-16 rounded-18 bg-main-blue/10 p-16">
        <h2 className="shrink-0 text-center font-semibold">
          {texts.text('gamification.totalCoins')}
          <b className="block text-32 text-readable-yellow">{coins}</b>
        </h2>
        <p className="text-right text-14">{texts.text('gamification.coinsDescription')}</p>
      </section>
    </ShakeTransitionWidget>
  );
}

function ProgressiveBadges({ badges }: { badges: readonly ProgressiveBadge[] }) {
  const texts = useLocalizations();
  if (badges.length === 0) return null;
  return (
    <FadeTransitionWidget durationMs={1000}>
      <SectionHeader
        title={texts.text('gamification.progressiveBadges')}
        onSeeAll={() => openAllBadges(badges)}
      />
      <ul className="-mx-20 mt-8 flex gap-12 overflow-x-auto px-20">
        {badges.map((badge, position) => (
          <li key={badge.id ?? position} className="w-126 shrink-0">
            <CardProgressiveBadgeWidget badge={badge} />
          </li>
        ))}
      </ul>
    </FadeTransitionWidget>
  );
}

function TaskBadges({ categories }: { categories: readonly TaskBadgeItem[] }) {
  const texts = useLocalizations();
  return (
    <FadeTransitionWidget durationMs={700}>
      <h2 className="font-bold text-16">{texts.text('gamification.tasksBadges')}</h2>
      <div className="mt-12 flex flex-col gap-12">
        {categories.map((category, position) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the kinds of task keep their order.
          <CardTaskBadgeWidget key={position} category={category} />
        ))}
      </div>
    </FadeTransitionWidget>
  );
}

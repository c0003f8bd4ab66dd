import { isValid, parseISO } from 'date-fns';
import { useLocalizations } from '@/core/domain/use_controller';
import type { AppLocalizations } from '@/core/localization/app_localizations';
import type { Page } from '@/core/navigation/route_entry';
import { AppImage } from '@/core/ui/app_image';
import { ProgressBar } from '@/core/ui/progress_bar';
import * as Utils from '@/utils/utils';
import { type BadgeData, type TaskBadgeItem, TemporalityTaskBadgeEnum } from '../data/badge.model';
import { isEarned } from '../domain/badge_progress';
import { BadgeImage } from './badge_image';
import { BadgeScreen } from './badge_screen';

export const page = ({ categoryKey }: { categoryKey: TaskBadgeItem }): Page => ({
  Screen: badgeTaskDetailScreen(categoryKey),
});

const periods = Object.values(TemporalityTaskBadgeEnum);

/** The badges for one kind of task, by their period. One period is open at a time. */
const badgeTaskDetailScreen =
  ({ baseline, hidden }: TaskBadgeItem) =>
  () => (
    <BadgeScreen title={baseline?.badgeName ?? ''}>
      <div className="flex flex-col gap-16">
        {periods.map((period) => (
          <PeriodTile key={period} period={period} badges={hidden?.[period] ?? []} />
        ))}
      </div>
    </BadgeScreen>
  );

interface PeriodTileProps {
  period: TemporalityTaskBadgeEnum;
  badges: readonly BadgeData[];
}

function PeriodTile({ period, badges }: PeriodTileProps) {
  const texts = useLocalizations();
  return (
    <details
      name="badge-periods"
      open={period === TemporalityTaskBadgeEnum.weekly}
      className="group rounded-18 border border-main-blue/30 bg-main-blue/10"
    >
      <summary className="flex cursor-pointer items-center gap-12 p-12 font-semibold">
        <BadgeImage imageName={badges[0]?.imageName ?? null} size={42} />
        <span className="grow">{texts.text(`gamification.up${period}`)}</span>
        <AppImage
          asset="assets/images/down-arrow.svg"
          className="size-24 text-readable-blue group-open:rotate-180"
        />
      </summary>
      <div className="flex flex-col gap-16 px-12 pb-16">
        {badges.length === 0 && <p>{texts.text('gamification.noBadges')}</p>}
        {badges.map((badge, position) => (
          <TaskBadge key={badge.id ?? position} badge={badge} />
        ))}
      </div>
    </details>
  );
}

function TaskBadge({ badge }: { badge: BadgeData }) {
  const texts = useLocalizations();
  if (badge.isInProgress === null && !isEarned(badge)) return <p>{badge.badgeDescription}</p>;
  const made = Number.parseInt(badge.completionsMade ?? '', 10) || 0;
  const needed = Number.parseInt(badge.completionsNeeded ?? '', 10) || 0;
  return (
    <div className="flex flex-col gap-8">
      <p>{periodLine(badge, texts)}</p>
      <ProgressBar value={made} total={needed} />
      <p className="font-semibold text-readable-blue">
        {texts.text('gamification.progress')}
        {made} / {needed}
      </p>
    </div>
  );
}

/** Such as "5 Mar 24 - 4 Apr 24"; empty unless both days are known. */
function periodLine({ dateStart, dateEnd }: BadgeData, texts: AppLocalizations) {
  const days = [dateStart, dateEnd].map((text) => parseISO(text ?? ''));
  if (!days.every(isValid)) return '';
  const written = (day: Date) =>
    `${day.getDate()} ${Utils.getMonthStringAbbreviation(day.getMonth() + 1, texts)} ${day.getFullYear() % 100}`;
  return days.map(written).join(' - ');
}

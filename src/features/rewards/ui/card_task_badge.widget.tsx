import { useLocalizations } from '@/core/domain/use_controller';
import type { TaskBadgeItem } from '../data/badge.model';
import { isEarned } from '../domain/badge_progress';
import { BadgeImage } from './badge_image';
import { openTaskBadges } from './open_badges';

/** The badge that stands for a kind of task, and leads to those for each period. */
export function CardTaskBadgeWidget({ category }: { category: TaskBadgeItem }) {
  const texts = useLocalizations();
  const { baseline } = category;
  if (!baseline) return null;
  const [shade, frame] = isEarned(baseline)
    ? ['from-main-blue/20', 'bg-main-blue']
    : ['from-black/20', 'bg-black/15'];
  return (
    <button
      type="button"
      className={`flex w-full items-center justify-between gap-12 rounded-18 bg-linear-to-r to-transparent p-12 text-left ${shade}`}
      onClick={() => openTaskBadges(category)}
    >
      <span className="min-w-0">
        <b className="block">{baseline.badgeName ?? texts.text('gamification.noName')}</b>
        <span className="text-14">{baseline.badgeDescription}</span>
      </span>
      <span className={`grid size-90 shrink-0 place-items-center rounded-full ${frame}`}>
        <BadgeImage imageName={baseline.imageName ?? 'measurer.png'} size={80} />
      </span>
    </button>
  );
}

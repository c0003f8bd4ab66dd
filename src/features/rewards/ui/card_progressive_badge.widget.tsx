import { useLocalizations } from '@/core/domain/use_controller';
import { FittedText } from '@/core/ui/fitted_text';
import type { ProgressiveBadge } from '../data/badge.model';
import { getLevel, getPercentage, getProgressFraction } from '../domain/badge_progress';
import { CircularProgressBar } from './circular_progress_bar';
import { openBadgeLevels } from './open_badges';

/** A badge with levels: how far the person has come on the way to the next one. */
export function CardProgressiveBadgeWidget({ badge }: { badge: ProgressiveBadge }) {
  const texts = useLocalizations();
  return (
    <button
      type="button"
      className="flex size-full flex-col items-center gap-4 rounded-18 border border-main-blue/30 bg-main-blue/10 p-8 text-14"
      onClick={() => openBadgeLevels(badge)}
    >
      <FittedText text={badge.badgeName ?? ''} className="w-full font-bold" />
      <CircularProgressBar
        radius={35}
        strokeWidth={15}
        percentage={getPercentage(badge)}
        imageName={badge.imageName}
      />
      <span>{getProgressFraction(badge)}</span>
      <span>
        {texts.text('gamification.level')} {getLevel(badge)}
      </span>
    </button>
  );
}

import type { Page } from '@/core/navigation/route_entry';
import type { ProgressiveBadge } from '../data/badge.model';
import { BadgeScreen } from './badge_screen';
import { CardBadgeLevelWidget } from './card_badge_level.widget';

export const page = ({ badgeKey }: { badgeKey: ProgressiveBadge }): Page => ({
  Screen: badgeLevelsDetailScreen(badgeKey),
});

/** One badge, and the levels in which it grows. */
const badgeLevelsDetailScreen = (badge: ProgressiveBadge) => () => (
  <BadgeScreen title={badge.badgeName ?? ''}>
    <div className="flex flex-col gap-16">
      <CardBadgeLevelWidget item={badge} level={0} />
      {badge.levels?.map((level, position) => (
        <CardBadgeLevelWidget key={level.id ?? position} item={level} level={level.level ?? position + 1} />
      ))}
    </div>
  </BadgeScreen>
);

import { useLocalizations } from '@/core/domain/use_controller';
import type { Page } from '@/core/navigation/route_entry';
import type { ProgressiveBadge } from '../data/badge.model';
import { BadgeScreen } from './badge_screen';
import { CardProgressiveBadgeWidget } from './card_progressive_badge.widget';

export const page = ({ badgesKey }: { badgesKey: readonly ProgressiveBadge[] }): Page => ({
  Screen: seeAllProgressBadgeScreen(badgesKey),
});

const seeAllProgressBadgeScreen = (badges: readonly ProgressiveBadge[]) => () => (
  <SeeAllProgressBadgeScreen badges={badges} />
);

function SeeAllProgressBadgeScreen({ badges }: { badges: readonly ProgressiveBadge[] }) {
  const texts = useLocalizations();
  return (
    <BadgeScreen title={texts.text('gamification.progressiveBadges')}>
      <ul className="grid grid-cols-2 gap-12">
        {badges.map((badge, position) => (
          <li key={badge.id ?? position}>
            <CardProgressiveBadgeWidget badge={badge} />
          </li>
        ))}
      </ul>
    </BadgeScreen>
  );
}

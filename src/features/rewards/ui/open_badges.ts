import { rootNavigator } from '@/core/navigation/navigator';
import type { ProgressiveBadge, TaskBadgeItem } from '../data/badge.model';

export const openBadgeLevels = (badge: ProgressiveBadge) =>
  void rootNavigator.pushNamed('/badge_levels_detail_screen', { badgeKey: badge });

export const openTaskBadges = (category: TaskBadgeItem) =>
  void rootNavigator.pushNamed('/badge_task_detail_screen', { categoryKey: category });

export const openAllBadges = (badges: readonly ProgressiveBadge[]) =>
  void rootNavigator.pushNamed('/see_all_progress_badge_screen', { badgesKey: badges });

import type { Levels, ProgressiveBadge } from '../data/badge.model';

type Step = Pick<Levels, 'isOwned' | 'completionsMade' | 'completionsNeeded'>;

export const isEarned = ({ isOwned }: { isOwned: string | null }) => isOwned === 'true';

/** From 0 to 100. What has no goal has not begun. */
export function percentageOf(step: Step): number {
  if (isEarned(step)) return 100;
  const percentage = (Number(step.completionsMade ?? 0) * 100) / Number(step.completionsNeeded ?? 0);
  return Number.isFinite(percentage) ? Math.min(Math.max(percentage, 0), 100) : 0;
}

/** The badge itself has to be earned first, then one level after the other. The last one stays. */
function currentLevel({ levels }: ProgressiveBadge): Levels | undefined {
  return levels?.find(({ isOwned }) => isOwned === 'false') ?? levels?.at(-1);
}

const currentStep = (badge: ProgressiveBadge): Step | undefined =>
  badge.isOwned === 'false' ? badge : currentLevel(badge);

export const getPercentage = (badge: ProgressiveBadge) => percentageOf(currentStep(badge) ?? badge);

export function getProgressFraction(badge: ProgressiveBadge): string {
  const { completionsMade, completionsNeeded } = currentStep(badge) ?? {};
  return `${completionsMade ?? 0} / ${completionsNeeded ?? 0}`;
}

export const getLevel = (badge: ProgressiveBadge) =>
  String((badge.isOwned !== 'false' && currentLevel(badge)?.level) || 0);

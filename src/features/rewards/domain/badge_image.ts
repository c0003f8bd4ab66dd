import { getIt } from '@/core/injection/get_it';
import { RewardsRepository } from '../data/rewards.repository';

/** Null for a badge without a picture. */
export const badgeImageAddress = (imageName: string | null) =>
  imageName ? getIt(RewardsRepository).getBadgeImageAddress(imageName) : null;

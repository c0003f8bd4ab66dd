import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { RewardsDataSource } from './rewards.data_source';

/** Coins and badges. What fails is logged and answered with null. */
export class RewardsRepository extends BaseRepository {
  constructor(private readonly dataSource: RewardsDataSource) {
    super();
  }

  getCoins(idEntity: number) {
    return this.attempt('getCoins', () => this.dataSource.coinAmmount(idEntity), null);
  }

  getBadgeData(idEntity: number) {
    return this.attempt('getRewards', () => this.dataSource.getBadgeData(idEntity), null);
  }

  getBadgeImageAddress(imageName: string) {
    return this.dataSource.badgeImageAddress(imageName);
  }
}

register(RewardsRepository, () => new RewardsRepository(getIt(RewardsDataSource)));

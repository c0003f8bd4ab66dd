import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { FoodDataSource } from './food.data_source';
import type { FoodModel } from './food.model';

/** A patient's favourite foods. Reading answers null when it fails; changes log what went wrong and throw it. */
export class FoodRepository extends BaseRepository {
  constructor(private readonly dataSource: FoodDataSource) {
    super();
  }

  getFavoriteFoods() {
    return this.attempt('getFavoriteFoods', () => this.dataSource.getFavoriteFoods(), null);
  }

  addFavoriteFood(food: FoodModel) {
    return this.reported('addFavoriteFood', () => this.dataSource.addFavoriteFood(food));
  }

  updateFavoriteFoodDose(food: FoodModel) {
    return this.reported('updateFavoriteFoodDose', () => this.dataSource.updateFavoriteFoodDose(food));
  }

  deleteFavoriteFood(barcode: string) {
    return this.reported('deleteFavoriteFood', () => this.dataSource.deleteFavoriteFood(barcode));
  }
}

register(FoodRepository, () => new FoodRepository(getIt(FoodDataSource)));

import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { RecipeDataSource } from './recipe.data_source';
import type { RecipeModel } from './recipe.model';

/** A patient's recipes. A failed deletion is thrown; everything else answers null or false when it fails. */
export class RecipeRepository extends BaseRepository {
  constructor(private readonly dataSource: RecipeDataSource) {
    super();
  }

  getFavoriteRecipes() {
    return this.attempt('getFavoriteRecipes', () => this.dataSource.getFavoriteRecipes(), null);
  }

  /** Answers the recipe as it is stored. */
  addFavoriteRecipe(recipe: RecipeModel) {
    return this.attempt('addFavoriteRecipe', () => this.dataSource.addFavoriteRecipe(recipe), null);
  }

  updateRecipe(recipe: RecipeModel) {
    return this.succeeds('updateRecipe', () => this.dataSource.updateRecipe(recipe));
  }

  deleteFavoriteRecipe(id: number) {
    return this.reported('deleteFavoriteRecipe', () => this.dataSource.deleteFavoriteRecipe(id));
  }
}

register(RecipeRepository, () => new RecipeRepository(getIt(RecipeDataSource)));

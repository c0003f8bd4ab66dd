import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { RecipeDataSource } from './recipe.data_source';
import type { RecipeModel } from './recipe.model';

const contentOf = ({ name, description, ingredients }: RecipeModel) =>
  JSON.stringify([name, description, ingredients.map(({ barcode, doses }) => [barcode, doses])]);

/** A patient's recipes. A failed deletion is thrown; everything else answers null or false when it fails. */
export class RecipeRepository extends BaseRepository {
  /** The last new recipe may be at the server, though nobody has heard of it. */
  private isUncertain = false;

  constructor(private readonly dataSource: RecipeDataSource) {
    super();
  }

  getFavoriteRecipes() {
    return this.attempt('getFavoriteRecipes', () => this.dataSource.getFavoriteRecipes(), null);
  }

  /** Answers the recipe as it is stored. One that is tried again is stored once, also when only the answer was lost. */
  addFavoriteRecipe(recipe: RecipeModel) {
    const work = async () => {
      const held = this.isUncertain ? await this.dataSource.getFavoriteRecipes() : [];
      this.isUncertain = true;
      const same = held.find((each) => contentOf(each) === contentOf(recipe));
      const stored = same ?? (await this.dataSource.addFavoriteRecipe(recipe));
      this.isUncertain = false;
      return stored;
    };
    return this.attempt('addFavoriteRecipe', work, null);
  }

  updateRecipe(recipe: RecipeModel) {
    return this.succeeds('updateRecipe', () => this.dataSource.updateRecipe(recipe));
  }

  deleteFavoriteRecipe(id: number) {
    return this.reported('deleteFavoriteRecipe', () => this.dataSource.deleteFavoriteRecipe(id));
  }
}

register(RecipeRepository, () => new RecipeRepository(getIt(RecipeDataSource)));

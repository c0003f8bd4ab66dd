import { getIt, register } from '@/core/injection/get_it';
import { BaseRepository } from '@/network/base_repository';
import { RecipeDataSource } from './recipe.data_source';
import type { RecipeModel } from './recipe.model';

const contentOf = ({ name, description, ingredients }: RecipeModel) =>
  JSON.stringify([name, description, ingredients.map(({ barcode, doses }) => [barcode, doses])]);

/** A patient's recipes. A failed deletion is thrown; everything else answers null when it fails. */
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
    return this.attempt('addFavoriteRecipe', () => this.add(recipe), null);
  }

  /** Answers the recipe as it is stored: one that was deleted meanwhile is a new one now. */
  updateRecipe(recipe: RecipeModel) {
    const work = async () =>
      (await this.dataSource.updateRecipe(recipe)) ? recipe : this.add(recipe.copyWith({ id: null }));
    return this.attempt('updateRecipe', work, null);
  }

  deleteFavoriteRecipe(id: number) {
    return this.reported('deleteFavoriteRecipe', () => this.dataSource.deleteFavoriteRecipe(id));
  }

  private async add(recipe: RecipeModel) {
    const held = this.isUncertain ? await this.dataSource.getFavoriteRecipes() : [];
    this.isUncertain = true;
    const same = held.find((each) => contentOf(each) === contentOf(recipe));
    const stored = same ?? (await this.dataSource.addFavoriteRecipe(recipe));
    this.isUncertain = false;
    return stored;
  }
}

register(RecipeRepository, () => new RecipeRepository(getIt(RecipeDataSource)));

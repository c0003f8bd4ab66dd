import { BaseController } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import * as Utils from '@/utils/utils';
import type { FoodModel } from '../data/food.model';
import { RecipeModel } from '../data/recipe.model';
import { RecipeRepository } from '../data/recipe.repository';
import type { RecipesController } from './recipes.controller';

/** A recipe that is being written, or changed. Once it is saved, the list follows: also when nobody has waited. */
export class UpsertRecipeController extends BaseController {
  constructor(
    private readonly list: RecipesController,
    public rec = RecipeModel.blank(),
    private readonly recipeRepository = getIt(RecipeRepository),
  ) {
    super();
  }

  get recipeReady() {
    return this.rec.ready;
  }

  get isNew() {
    return this.rec.id === null;
  }

  updateName(name: string) {
    this.change({ name });
  }

  updateDescription(description: string) {
    this.change({ description });
  }

  /** Adds foods. One that the recipe has already keeps its portions. */
  updateIngredients(foods: readonly FoodModel[]) {
    let { ingredients } = this.rec;
    for (const food of foods) {
      const isThere = ingredients.some(({ barcode }) => barcode === food.barcode);
      if (!isThere) ingredients = [...ingredients, food];
    }
    this.change({ ingredients });
  }

  deleteIngredient({ barcode }: FoodModel) {
    const { ingredients } = this.rec;
    const position = ingredients.findIndex((food) => food.barcode === barcode);
    if (position >= 0) this.change({ ingredients: ingredients.toSpliced(position, 1) });
  }

  /** Answers whether the server holds it. */
  async createRecipe(): Promise<boolean> {
    const stored = await this.recipeRepository.addFavoriteRecipe(this.rec);
    if (stored) this.reloadList();
    return stored !== null;
  }

  /** Answers whether the server holds it as it is now. */
  async updateRecipe(): Promise<boolean> {
    const isStored = await this.recipeRepository.updateRecipe(this.rec);
    if (isStored) this.reloadList();
    return isStored;
  }

  private reloadList() {
    this.list.getFavoriteRecipes().catch(Utils.logFailure);
  }

  private change(changes: Partial<RecipeModel>) {
    this.rec = this.rec.copyWith(changes);
    this.notifyListeners();
  }
}

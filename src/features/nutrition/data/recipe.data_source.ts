import { register } from '@/core/injection/get_it';
import { listOf, nested } from '@/models/record';
import { dioClient } from '@/network/dio_client';
import { RecipeModel } from './recipe.model';

const path = '/rest/Mobile/Nutrition/Recipe';
const bodyOf = (recipe: RecipeModel) => ({ recipeJson: JSON.stringify(recipe) });

const recipes = listOf(nested(() => RecipeModel));

/** The requests about a patient's recipes. Each throws when it fails. */
export class RecipeDataSource {
  async getFavoriteRecipes() {
    // An earlier answer has earlier foods, and insulin would follow them.
    const response = await dioClient.get(path, { isKept: false });
    const found = recipes.read(response.dataOrFail('Error getting favorite Recipes'));
    return found.map((recipe) => recipe.copyWith({ favorite: true }));
  }

  /** Answers the recipe as the server has stored it, with its number. */
  async addFavoriteRecipe(recipe: RecipeModel) {
    const response = await dioClient.post(path, { body: bodyOf(recipe) });
    return RecipeModel.fromJson(response.dataOrFail('Error setting recipe as favorite'));
  }

  /** Answers whether the server still had it: another phone can have deleted it. */
  async updateRecipe(recipe: RecipeModel) {
    const response = await dioClient.put(`${path}/${recipe.id}`, { body: bodyOf(recipe) });
    if (response.statusCode === 404) return false;
    response.dataOrFail('Error update recipe');
    return true;
  }

  async deleteFavoriteRecipe(id: number) {
    const response = await dioClient.delete(`${path}/${id}`);
    // One that is gone already had its answer lost on the way.
    if (response.statusCode !== 404) response.dataOrFail('Error deleting favorite recipe');
    return true;
  }
}

register(RecipeDataSource, () => new RecipeDataSource());

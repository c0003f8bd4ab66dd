import { register } from '@/core/injection/get_it';
import { anything, listOf, record } from '@/models/record';
import { BaseRepository } from '@/network/base_repository';
import { FoodModel, NutrimentsModel } from './food.model';
import { OpenFoodClient } from './open_food.client';

class SearchResult extends record({ products: listOf(anything) }) {}

/** The database is written by everybody: an amount can come as a text, and some are none. */
function amount(value: unknown) {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && number >= 0 && number < Number.POSITIVE_INFINITY ? number : null;
}

/** 100 g of a food can't hold more: whoever wrote "494" has forgotten a point, and insulin would follow it. */
const mostCarbs = 100;

/** Null for a product that says too little: without a name or its carbohydrates it is of no use. */
function foodOf(product: unknown): FoodModel | null {
  const { product_name: name, code, nutriments, no_nutrition_data: hasNoData } = Object(product);
  const values = Object(nutriments);
  const carbs = amount(values.carbohydrates_100g);
  const isFlagged = hasNoData && !['off', 'false', '0'].includes(String(hasNoData));
  if (typeof name !== 'string' || !name || !code || isFlagged || carbs === null || carbs > mostCarbs)
    return null;
  return new FoodModel({
    name,
    barcode: String(code),
    nutriments: new NutrimentsModel({
      carbs,
      fat: amount(values.fat_100g),
      calories: amount(values['energy-kcal_100g']),
      protein: amount(values.proteins_100g),
    }),
  });
}

/** Finds foods among the products of the whole world. */
export class OpenFoodsRepository extends BaseRepository {
  /** By words or by a product's code, in the order of the database; null when that fails. */
  searchFoodSuggestions(searchBarcode: boolean, text: string) {
    const work = async () => {
      const answer = await OpenFoodClient.searchProducts(searchBarcode ? { barcode: text } : { words: text });
      if (answer === null) throw new Error(`Error searching food with name ${text}`);
      return SearchResult.fromJson(answer).products.flatMap((product) => foodOf(product) ?? []);
    };
    return this.attempt('searchFoodSuggestions', work, null);
  }
}

register(OpenFoodsRepository, () => new OpenFoodsRepository());

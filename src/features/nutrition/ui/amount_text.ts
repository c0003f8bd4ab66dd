import type { AppLocalizations } from '@/core/localization/app_localizations';
import type { FoodModel } from '../data/food.model';

/** "2 × 100 g / 24.80 g carbohydrates" */
export function amountText(food: FoodModel, doses: number, texts: AppLocalizations) {
  const { carbs } = food.nutriments;
  const ofProduct = doses < 2 ? 'doseQuantitySingular' : 'doseQuantityPlural';
  const key = food.isWholeMeal ? 'wholeMeal' : ofProduct;
  const portions = texts.textWithVariables(`nutrition.food.content.${key}`, { X: doses });
  const amount = carbs === null ? '--' : (carbs * doses).toFixed(2);
  return `${portions} / ${amount} ${texts.text('nutrition.food.content.carbs')}`;
}

import { MeasurementDataModel } from '@/models/measurement_data.model';
import { optional, record, text } from '@/models/record';
import { toLocalIsoString } from '@/utils/date_format';
import { FoodModel, NutrimentsModel } from '../data/food.model';

/** A meal: what it was, and its nutrients as decimal texts, in kilocalories and grams. */
export class CarbohydratesModel extends record({
  /** As the language in use calls it. */
  tag: optional(text),
  /** A meal with a name becomes a favourite food as well. */
  name: optional(text),
  description: optional(text),
  calories: optional(text),
  fat: optional(text),
  carbs: optional(text),
  protein: optional(text),
}) {
  static blank() {
    return new CarbohydratesModel({});
  }

  toMeasurement() {
    const { tag, name, calories, fat, carbs, protein } = this;
    return new MeasurementDataModel({
      comment: name ? `${name} (${tag})` : tag,
      date: toLocalIsoString(new Date()),
      data: [calories, fat, carbs, protein].map((value) => value ?? ''),
      dataType: ['CALC', 'FAT', 'CARB', 'PROT'],
      mac: 'Manual Nutrition',
      manual: true,
    });
  }

  /** The whole meal counts as one portion. */
  toFood() {
    return new FoodModel({
      barcode: crypto.randomUUID(),
      name: this.name ?? '',
      nutriments: new NutrimentsModel({
        carbs: Number(this.carbs),
        fat: Number(this.fat),
        calories: Number(this.calories),
        protein: Number(this.protein),
      }),
      favorite: true,
    });
  }
}

type Nutrient = 'carbs' | 'fat' | 'calories' | 'protein';

/** What the portions of all foods hold together. A value that a food lacks counts as 0. */
export const totalOf = (foods: readonly FoodModel[], nutrient: Nutrient) =>
  foods.reduce((sum, { nutriments, doses }) => sum + (nutriments[nutrient] ?? 0) * doses, 0);

/** One meal out of the foods that were picked for it. */
export function toCarbohydrates(foods: readonly FoodModel[]) {
  const total = (nutrient: Nutrient) => totalOf(foods, nutrient).toFixed(1);
  return new CarbohydratesModel({
    description: foods.map(({ name }) => name).join(', '),
    calories: total('calories'),
    fat: total('fat'),
    carbs: total('carbs'),
    protein: total('protein'),
  });
}

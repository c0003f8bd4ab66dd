import { flag, integer, named, nested, optional, real, record, text, withDefault } from '@/models/record';

/** What 100 g of a food hold: energy in kilocalories, everything else in grams. */
export class NutrimentsModel extends record({
  carbs: named('carbohydrates_100g', optional(real)),
  fat: named('fat_100g', optional(real)),
  calories: named('energy-kcal_100g', optional(real)),
  protein: named('proteins_100g', optional(real)),
}) {}

/** A food that meals are built from. Its barcode says which it is. */
export class FoodModel extends record({
  name: named('product_name', text),
  barcode: named('code', text),
  nutriments: nested(() => NutrimentsModel),
  /** Portions of 100 g, or whole meals. */
  doses: withDefault(integer, 1),
  /** The server keeps it for the patient. */
  favorite: withDefault(flag, false),
  /** Picked for the meal that is being built. */
  selected: withDefault(flag, false),
}) {
  /** A meal of the patient's own: its nutrients are those of the whole plate. Products have a shorter code. */
  get isWholeMeal() {
    return /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i.test(this.barcode);
  }

  /** What is picked concerns only the screen. */
  override toJson() {
    const { selected: _, ...kept } = super.toJson();
    return kept;
  }
}

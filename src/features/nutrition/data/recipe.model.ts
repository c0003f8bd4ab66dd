import { flag, integer, listOf, nested, optional, record, text, withDefault } from '@/models/record';
import { FoodModel } from './food.model';

/** Foods that are often eaten together, each with its portions. */
export class RecipeModel extends record({
  /** The server's number; null as long as the server doesn't have it. */
  id: optional(integer),
  name: text,
  description: withDefault(text, ''),
  ingredients: listOf(nested(() => FoodModel)),
  /** The server keeps it for the patient. */
  favorite: withDefault(flag, false),
  /** Picked for the meal that is being built. */
  selected: withDefault(flag, false),
}) {
  static blank() {
    return new RecipeModel({ name: '', description: '', ingredients: [] });
  }

  /** Whether there is enough to save. */
  get ready() {
    return this.name !== '' && this.ingredients.length > 0;
  }

  /** What is picked concerns only the screen. */
  override toJson() {
    const { selected: _, ...kept } = super.toJson();
    return kept;
  }
}

/** What 100 g hold. */
export interface Nutriments {
  /**
   * The type allows null for an unknown amount, but every food made by food() below has a number
   * for all four.
   */
  carbohydrates_100g: number | null;
  fat_100g: number | null;
  'energy-kcal_100g': number | null;
  proteins_100g: number | null;
}

export interface Food {
  product_name: string;
  code: string;
  nutriments: Nutriments;
  /**
   * Kept beside the amounts and not multiplied into them: cooked rice has 2 doses, yet its
   * nutriments still describe 100 g.
   */
  doses: number;
  favorite: boolean;
}

export interface FavoriteFood extends Food {
  username: string;
}

/** Foods that a patient often eats together. */
export interface Recipe {
  id: number;
  name: string;
  description: string;
  ingredients: Food[];
  favorite: boolean;
}

export interface OwnRecipe extends Recipe {
  username: string;
}

/**
 * The four amounts are matched by position: carbohydrates, fat, energy, proteins. A number[] does
 * not check the count or the order, and the "!" only quiets the compiler, so a short list would
 * leave undefined in the food. The apple's [11.4, 0.1, 52, 0.3] becomes 52 kcal and 0.3 g of
 * proteins.
 */
const food = (
  code: string,
  product_name: string,
  [carbs, fat, energy, proteins]: number[],
  doses = 1,
): Food => ({
  product_name,
  code,
  nutriments: {
    carbohydrates_100g: carbs!,
    fat_100g: fat!,
    'energy-kcal_100g': energy!,
    proteins_100g: proteins!,
  },
  doses,
  favorite: true,
});

/**
 * The recipes below pick from this list by index (0, 2 and 3), so add new foods at the end. The
 * copies in products and seededFoods are shallow: they share one nutriments object per food.
 */
const favorites = [
  food('2000000000015', 'Oat porridge with milk', [12.4, 2.6, 91, 3.8], 2),
  food('2000000000022', 'Wholemeal bread', [41.3, 3.4, 247, 12.9]),
  food('2000000000039', 'Apple', [11.4, 0.1, 52, 0.3]),
  food('2000000000046', 'Cooked rice', [28.2, 0.3, 130, 2.7], 2),
];

/**
 * Takes looser amounts than Nutriments does, so that entries can lack some or hold them as texts.
 */
const product = (code: string, product_name: string, nutriments: Record<string, number | string>) => ({
  code,
  product_name,
  nutriments,
});

/** What people all over the world have written down about products: not all of it is complete. */
export const products: readonly { code: string; product_name?: string; nutriments?: object }[] = [
  ...favorites.map(({ code, product_name, nutriments }) => ({ code, product_name, nutriments })),
  product('2000000000107', 'Rye bread with sunflower seeds', {
    ...{ carbohydrates_100g: 38.5, fat_100g: 6.2, 'energy-kcal_100g': 252, proteins_100g: 7.9 },
  }),
  product('2000000000114', 'White bread', {
    // Some amounts come as texts.
    ...{ carbohydrates_100g: '49.4', fat_100g: '3.2', 'energy-kcal_100g': '265', proteins_100g: '9' },
  }),
  product('2000000000121', 'Gluten-free bread', { carbohydrates_100g: 44 }),
  product('2000000000138', 'Bread of the day', { fat_100g: 3 }),
  { code: '2000000000145', product_name: 'Bread crumbs' },
  // Somebody has forgotten the point.
  product('2000000000992', 'Bread rolls', { carbohydrates_100g: 494 }),
  { code: '2000000000152', nutriments: { carbohydrates_100g: 50 } },
  product('2000000000169', 'Banana', {
    ...{ carbohydrates_100g: 22.8, fat_100g: 0.3, 'energy-kcal_100g': 89, proteins_100g: 1.1 },
  }),
  product('2000000000176', 'Plain yoghurt', {
    ...{ carbohydrates_100g: 4.7, fat_100g: 3.3, 'energy-kcal_100g': 61, proteins_100g: 3.5 },
  }),
  product('2000000000183', 'Spaghetti, cooked', {
    ...{ carbohydrates_100g: 30.9, fat_100g: 0.9, 'energy-kcal_100g': 158, proteins_100g: 5.8 },
  }),
  product('2000000000190', 'Orange juice', {
    ...{ carbohydrates_100g: 10.4, fat_100g: 0.2, 'energy-kcal_100g': 45, proteins_100g: 0.7 },
  }),
];

/** The favourites of patients who note what they eat. */
export const seededFoods = (): FavoriteFood[] =>
  ['anna', 'oscar'].flatMap((username) => favorites.map((each) => ({ ...each, username })));

/**
 * The ingredients are the same objects as in favorites, and seededRecipes copies only the outer
 * level, so anna and oscar share each ingredients list. Ids come from 701 + 10 * person + index:
 * 701 and 702 for anna, 711 and 712 for oscar. An eleventh recipe would repeat an id.
 */
const recipes = [
  {
    name: 'Everyday breakfast',
    description: 'With a spoon of cinnamon',
    ingredients: [favorites[0]!, favorites[2]!],
  },
  { name: 'Rice pudding', description: '', ingredients: [favorites[3]!] },
];

/** The recipes of patients who cook. */
export const seededRecipes = (): OwnRecipe[] =>
  ['anna', 'oscar'].flatMap((username, person) =>
    recipes.map((each, index) => ({ ...each, id: 701 + 10 * person + index, favorite: true, username })),
  );

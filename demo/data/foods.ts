/** What 100 g hold. */
export interface Nutriments {
  carbohydrates_100g: number | null;
  fat_100g: number | null;
  'energy-kcal_100g': number | null;
  proteins_100g: number | null;
}

export interface Food {
  product_name: string;
  code: string;
  nutriments: Nutriments;
  doses: number;
  favorite: boolean;
}

export interface FavoriteFood extends Food {
  username: string;
}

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

const favorites = [
  food('2000000000015', 'Oat porridge with milk', [12.4, 2.6, 91, 3.8], 2),
  food('2000000000022', 'Wholemeal bread', [41.3, 3.4, 247, 12.9]),
  food('2000000000039', 'Apple', [11.4, 0.1, 52, 0.3]),
  food('2000000000046', 'Cooked rice', [28.2, 0.3, 130, 2.7], 2),
];

/** The favourites of patients who note what they eat. */
export const seededFoods = (): FavoriteFood[] =>
  ['anna', 'oscar'].flatMap((username) => favorites.map((each) => ({ ...each, username })));

import { beforeEach, expect, test } from 'vitest';
import { getIt } from '@/core/injection/get_it';
import { demoPlatform, signedInPhoneAt } from '@/core/testing/demo_session';
import { FoodModel } from '../data/food.model';
import { FoodRepository } from '../data/food.repository';
import { AddCarbohydratesController } from './add_carbohydrates.controller';
import { toCarbohydrates } from './carbohydrates.model';

const demo = await demoPlatform();
beforeEach(() => signedInPhoneAt(demo, 'anna'));

const meals = () => demo.data.measurements.filter(({ group }) => group === 'NUT');
const favorites = () => demo.data.favoriteFoods.filter(({ username }) => username === 'anna');

function writtenMeal(name = '', calories = '250') {
  const controller = new AddCarbohydratesController(undefined);
  controller.updateTag('Lunch');
  controller.updateName(name);
  controller.updateCalories(calories);
  controller.updateFat('10');
  controller.updateCarbs('30.5');
  controller.updateProtein('10');
  // An emptied field keeps what it held.
  controller.updateCarbs('');
  return controller;
}

test('a meal reaches the record with each nutrient in its place, and with a name becomes a favourite', async () => {
  const before = favorites().length;
  expect(await writtenMeal().createCarbohydrates()).toBe(true);
  expect(favorites()).toHaveLength(before);
  expect(await writtenMeal('Toast', '180').createCarbohydrates()).toBe(true);

  expect(meals().map(({ comment }) => comment)).toEqual(['Lunch', 'Toast (Lunch)']);
  expect(meals()[0]).toMatchObject({ username: 'anna', takenBy: 'anna', manual: true });
  expect(meals()[0]!.values.map(Number)).toEqual([250, 10, 30.5, 10]);
  expect(favorites().at(-1)).toMatchObject({
    product_name: 'Toast',
    nutriments: { carbohydrates_100g: 30.5, fat_100g: 10, 'energy-kcal_100g': 180, proteins_100g: 10 },
    doses: 1,
  });
  expect(demo.refusals).toEqual([]);
});

test('a meal whose answer was lost is recorded once, however often that happens', async () => {
  const before = favorites().length;
  const controller = writtenMeal('Toast');
  demo.faults.add({ path: '*/Mhr/Measurements', drop: 'after', times: 2 });
  expect(await controller.createCarbohydrates()).toBe(false);
  controller.updateDescription('With butter');
  demo.faults.add({ path: '*/Mhr/Measurements', drop: 'after', times: 1 });
  expect(await controller.createCarbohydrates()).toBe(true);
  expect(meals()).toHaveLength(1);
  expect(favorites()).toHaveLength(before + 1);
});

test.each([
  ['the meal was refused', { path: '*/Mhr/Measurements', status: 500 }],
  ['the answer about its favourite was lost', { path: '*/Nutrition/Food', drop: 'after' as const }],
  ['its favourite was refused', { path: '*/Nutrition/Food', status: 500 }],
])('a meal that is corrected after %s is one favourite, with the new numbers', async (_, fault) => {
  const before = favorites().length;
  const controller = writtenMeal('Lasagne');
  controller.updateCarbs('600');
  demo.faults.add({ ...fault, times: 1 });
  expect(await controller.createCarbohydrates().catch(() => false)).toBe(false);
  controller.updateCarbs('60');
  expect(await controller.createCarbohydrates()).toBe(true);
  expect(favorites().slice(before)).toMatchObject([{ nutriments: { carbohydrates_100g: 60 } }]);
});

test('a meal whose favourite is refused is not sent', async () => {
  demo.faults.add({ path: '*/Nutrition/Food', status: 500, times: 1 });
  await expect(writtenMeal('Toast').createCarbohydrates()).rejects.toThrow('Error setting food as favorite');
  expect(meals()).toEqual([]);
});

test('favourites are read, changed and taken back; a change that fails is told to its caller', async () => {
  const repository = getIt(FoodRepository);
  const [porridge] = (await repository.getFavoriteFoods())!;
  expect(porridge).toMatchObject({
    name: 'Oat porridge with milk',
    favorite: true,
    selected: false,
    doses: 2,
  });
  await repository.updateFavoriteFoodDose(porridge!.copyWith({ doses: 3, selected: true }));
  expect(favorites()[0]!.doses).toBe(3);
  await repository.deleteFavoriteFood(porridge!.barcode);
  expect(favorites().map((food) => food.code)).not.toContain(porridge!.barcode);
  expect(demo.refusals).toEqual([]);
  demo.faults.add({ path: '*/Nutrition/Food/*', status: 500, times: 1 });
  await expect(repository.deleteFavoriteFood('../../Preferences')).rejects.toThrow('Error deleting');
  expect(demo.received.at(-1)!.path).toMatch(/\/Nutrition\/Food\/[^/]+$/);

  demo.faults.add({ path: '*/Nutrition/Food', status: 200, body: [{ code: '1', nutriments: {} }], times: 1 });
  expect(await repository.getFavoriteFoods()).toBeNull();
  // Nor does an earlier answer stand in, with earlier portions.
  demo.faults.add({ path: '*/Nutrition/Food', status: 500, times: 1 });
  expect(await repository.getFavoriteFoods()).toBeNull();
});

const food = (name: string, doses: number, nutriments: object) =>
  FoodModel.fromJson({ product_name: name, code: name, nutriments, doses });

test('the portions of all foods add up to one meal', () => {
  const meal = toCarbohydrates([
    food('Rice', 2, { carbohydrates_100g: 50, fat_100g: null }),
    food('Beans', 1, { carbohydrates_100g: 60.04, proteins_100g: 7.25 }),
  ]);
  expect(meal).toMatchObject({ description: 'Rice, Beans', carbs: '160.0', fat: '0.0', protein: '7.3' });
  expect(toCarbohydrates([])).toMatchObject({ description: '', carbs: '0.0', calories: '0.0', tag: null });
});

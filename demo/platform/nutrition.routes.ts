/*
 * Keeps each person's favourite foods and recipes, and answers product searches from a fixed list.
 * Both collections are shared arrays in which every entry carries its owner's username; the routes
 * compare it on each access and strip it from what they send. A food is identified by owner and
 * code, a recipe by owner and number. The shapes at the top check what is sent before a handler
 * stores it.
 */
import type { Account } from '../data/account';
import { type Food, type Nutriments, type OwnRecipe, products, type Recipe } from '../data/foods';
import type { PlatformData } from '../data/platform_data';
import { Refusal } from './refusal';
import { open, signedIn } from './route';
import {
  bool,
  integer,
  json,
  like,
  list,
  nullable,
  object,
  oneOf,
  optional,
  type Shape,
  text,
} from './shapes';

/**
 * Zero is a valid amount. A nutrient without a known value is null, which `nullable` lets through
 * around this shape.
 */
const amount: Shape<number> = (value) => {
  if (typeof value !== 'number' || value < 0) throw new Refusal(400, 'a nutrient is no amount');
  return value;
};

/**
 * The pattern `/./` asks for at least one character, so name and code cannot be empty. The code
 * matters most, as the routes below find a food by it.
 */
const food = object<Food>({
  product_name: like(/./, 'a name'),
  code: like(/./, 'a code'),
  nutriments: object<Nutriments>({
    carbohydrates_100g: nullable(amount),
    fat_100g: nullable(amount),
    'energy-kcal_100g': nullable(amount),
    proteins_100g: nullable(amount),
  }),
  doses: integer,
  favorite: bool,
});
const foodJson = json(food);

/** A recipe has a number once the platform has stored it. */
const recipeJson = json(
  object<Omit<Recipe, 'id'> & { id: number | null }>({
    id: nullable(integer),
    name: like(/./, 'a name'),
    description: text,
    ingredients: list(food),
    favorite: bool,
  }),
);

const path = '/rest/Mobile/Nutrition/Food';
const recipePath = '/rest/Mobile/Nutrition/Recipe';

/** Stands in for the public database of products, which has a server of its own. */
const productSearch = open(
  'POST',
  '/cgi/search.pl',
  {
    lc: oneOf('en', 'pt', 'it', 'nl'),
    tags_lc: oneOf('en', 'pt', 'it', 'nl'),
    cc: oneOf('uk', 'pt', 'it', 'nl'),
    fields: like(/(^|,)nutriments(,|$)/, 'a list with "nutriments"'),
    page_size: oneOf('50'),
    search_terms: text,
    code: optional(text),
    json: oneOf('1'),
    api_version: oneOf('3'),
    app_name: text,
  },
  ({ fields: { search_terms, code } }) => {
    // Every word has to occur somewhere in the name, in any order: "milk oat" finds "Oat drink
    // with milk".
    const words = search_terms.toLowerCase().split(/\s+/);
    // A code takes precedence over the words and must match exactly. An empty search gives one
    // empty word, which every product with a name contains.
    const found = products.filter((product) =>
      code
        ? product.code === code
        : words.every((word) => product.product_name?.toLowerCase().includes(word)),
    );
    return { count: found.length, page: 1, page_size: 50, products: found };
  },
);

export const nutritionRoutes = [
  productSearch,
  signedIn('GET', path, {}, ({ data, account }) =>
    data.favoriteFoods
      .filter(({ username }) => username === account.username)
      .map(({ username: _, ...food }) => food),
  ),
  signedIn('POST', path, { foodJson }, ({ data, account: { username }, fields }) => {
    const { code } = fields.foodJson;
    // The code is unique for each person, not overall: two people may have the same favourite.
    if (data.favoriteFoods.some((each) => each.username === username && each.code === code)) {
      throw new Refusal(409, 'this food is a favourite already');
    }
    data.favoriteFoods.push({ ...fields.foodJson, username });
  }),
  signedIn('PUT', `${path}/:code`, { foodJson }, ({ data, account, code, fields }) => {
    // Path and food must name the same code. Otherwise the assignment below could change the code
    // and give a person the same food twice.
    if (fields.foodJson.code !== code) throw new Refusal(400, 'the path names another food');
    const food = data.favoriteFoods.find((each) => each.username === account.username && each.code === code);
    if (!food) throw new Refusal(404, 'this food is no favourite');
    // Changes the stored object in place, so the entry keeps its position in the list and its
    // owner.
    Object.assign(food, fields.foodJson);
  }),
  signedIn('DELETE', `${path}/:code`, {}, ({ data, account, code }) => {
    const index = data.favoriteFoods.findIndex(
      (each) => each.username === account.username && each.code === code,
    );
    // Needed before the `splice`, which would take -1 as the last entry and delete somebody else's
    // food.
    if (index < 0) throw new Refusal(404, 'this food is no favourite');
    data.favoriteFoods.splice(index, 1);
  }),
  signedIn('GET', recipePath, {}, ({ data, account }) =>
    data.recipes.filter(({ username }) => username === account.username).map(withoutOwner),
  ),
  signedIn('POST', recipePath, { recipeJson }, ({ data, account: { username }, fields }) => {
    // Numbers run across all people and start at 701; with 701 and 705 stored, the next is 706.
    // The 700 also gives `Math.max` a value when there are no recipes, where it would return
    // -Infinity.
    const id = 1 + Math.max(700, ...data.recipes.map((recipe) => recipe.id));
    // `id` and `username` come after the spread, so the new number replaces whatever the recipe
    // was sent with, null included.
    const recipe = { ...fields.recipeJson, id, username };
    data.recipes.push(recipe);
    return withoutOwner(recipe);
  }),
  signedIn('PUT', `${recipePath}/:id`, { recipeJson }, ({ data, account, id, fields }) => {
    // A recipe that was never stored has null as its number and is refused here as well.
    if (fields.recipeJson.id !== id) throw new Refusal(400, 'the path names another recipe');
    Object.assign(data.recipes[placeOfRecipe(data, account, id)]!, fields.recipeJson);
  }),
  signedIn('DELETE', `${recipePath}/:id`, {}, ({ data, account, id }) => {
    // `placeOfRecipe` throws when nothing is found, so `splice` is not reached with -1.
    data.recipes.splice(placeOfRecipe(data, account, id), 1);
  }),
];

/**
 * The routes above may use this constant before its definition, because their handlers run only
 * after the module has loaded.
 */
const withoutOwner = ({ username: _, ...recipe }: OwnRecipe) => recipe;

/**
 * Returns the index and not the recipe, since deleting needs the place. Owner and number must both
 * match, so another person's recipe is answered like one that does not exist.
 */
function placeOfRecipe({ recipes }: PlatformData, { username }: Account, id: number) {
  const place = recipes.findIndex((each) => each.username === username && each.id === id);
  if (place < 0) throw new Refusal(404, 'there is no such recipe');
  return place;
}

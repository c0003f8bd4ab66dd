import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { DeleteDialog } from '@/core/ui/delete.dialog';
import * as Utils from '@/utils/utils';
import type { RecipeModel } from '../data/recipe.model';
import { totalOf } from '../domain/carbohydrates.model';
import type { RecipesController } from '../domain/recipes.controller';
import { openRecipeEditor } from './add_recipes.screen';
import { attempt } from './attempt';
import { CardButton } from './card_button';

interface RecipeCardWidgetProps {
  recipe: RecipeModel;
  controller: RecipesController;
}

/** A recipe to pick, to change or to delete. */
export function RecipeCardWidget({ recipe, controller }: RecipeCardWidgetProps) {
  const texts = useLocalizations();
  const { name, favorite, selected } = recipe;

  async function toggleFavorite() {
    // Without its star the server forgets what is in it.
    const isWanted = !favorite || (await rootNavigator.showDialog<boolean>(askBeforeDeletion));
    if (isWanted) await attempt(controller.addToFavorite(recipe), texts);
  }

  return (
    <li className="flex min-h-64 items-center rounded-20 bg-main-blue/10">
      <CardButton
        asset={favorite ? 'assets/images/star-filled.svg' : 'assets/images/star.svg'}
        label={`${texts.text('nutrition.food.content.favorite')}: ${name}`}
        isOn={favorite}
        onTap={() => void toggleFavorite().catch(Utils.logFailure)}
      />
      <p className="min-w-0 grow py-8">
        <span className="line-clamp-2 wrap-anywhere font-semibold">{name}</span>
        <span className="text-14 text-dark-blue/75">
          {carbsOf(recipe)} {texts.text('nutrition.recipe.content.carbs')}
        </span>
      </p>
      <CardButton
        asset="assets/images/edit-task.svg"
        label={`${texts.text('nutrition.recipe.add.update')}: ${name}`}
        onTap={() => void openRecipeEditor(controller, recipe).catch(Utils.logFailure)}
      />
      <CardButton
        asset={selected ? 'assets/images/check-circle.svg' : 'assets/images/add.svg'}
        label={`${texts.text('nutrition.food.content.pick')}: ${name}`}
        isOn={selected}
        onTap={() => controller.selectRecipe(recipe)}
      />
    </li>
  );
}

const askBeforeDeletion = () => <DeleteDialog prefix="nutrition.recipe.delete" />;

/** Unknown as soon as one of its foods is: insulin may depend on it. */
function carbsOf({ ingredients }: RecipeModel) {
  const isKnown = ingredients.every(({ nutriments }) => nutriments.carbs !== null);
  return isKnown ? totalOf(ingredients, 'carbs').toFixed(2) : '--';
}

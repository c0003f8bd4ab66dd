import { useLocalizations } from '@/core/domain/use_controller';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { RoundButton } from '@/core/ui/round_button';
import * as Utils from '@/utils/utils';
import type { RecipeModel } from '../data/recipe.model';
import { RecipesController } from '../domain/recipes.controller';
import { openRecipeEditor } from './add_recipes.screen';
import { BottomBarWidget } from './bottom_bar.widget';
import { CardList, PickingScreen } from './picking_screen';
import { RecipeCardWidget } from './recipe_card.widget';

export const page = (): Page => {
  const controller = new RecipesController();
  controller.getFavoriteRecipes().catch(Utils.logFailure);
  return { Screen: RecipesScreen, controller };
};

/** Puts a meal together from recipes. */
function RecipesScreen() {
  const texts = useLocalizations();
  const controller = useRouteController(RecipesController);

  function search(text: string) {
    controller.setSearchTerm(text);
    controller.searchRecipes();
  }
  const list = (recipes: readonly RecipeModel[], nothing: string) => (
    <CardList nothing={nothing}>
      {recipes.map((recipe) => (
        <RecipeCardWidget key={recipe.id} recipe={recipe} controller={controller} />
      ))}
    </CardList>
  );
  const load = () => void controller.getFavoriteRecipes().catch(Utils.logFailure);

  return (
    <PickingScreen
      title={texts.text('nutrition.recipe.title')}
      trailing={
        <RoundButton
          asset="assets/images/add.svg"
          label={texts.text('nutrition.recipe.add.create')}
          onTap={() => void openRecipeEditor(controller).catch(Utils.logFailure)}
        />
      }
      search={{
        hint: texts.text('nutrition.recipe.content.search'),
        text: controller.searchTerm,
        onChanged: search,
        onEnd: () => controller.resetSearchBarRecipeInput(),
      }}
      viewState={controller.viewState}
      onRetry={load}
      results={list(controller.searchResults, texts.text('nutrition.recipe.content.noRecipe'))}
      own={{
        selected: {
          name: texts.text('nutrition.recipe.tabs.selected'),
          list: list(controller.selectedRecipes, texts.text('nutrition.food.content.noneSelected')),
        },
        favorite: {
          name: texts.text('nutrition.recipe.tabs.favorite'),
          list: list(controller.favoriteRecipes, texts.text('nutrition.recipe.content.noFavorites')),
        },
      }}
      totals={<BottomBarWidget foods={controller.selectedFoods} isFromRecipe={false} />}
      isEmpty={controller.showDefaultTabs}
      tips={[
        texts.text('nutrition.recipe.tips.create'),
        texts.text('nutrition.recipe.tips.check'),
        texts.text('nutrition.recipe.tips.add'),
      ]}
    />
  );
}

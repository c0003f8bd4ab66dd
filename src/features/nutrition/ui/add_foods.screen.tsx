import { useEffect } from 'react';
import { Debounce } from '@/core/domain/debounce';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { announce } from '@/core/ui/announcer';
import * as Utils from '@/utils/utils';
import type { FoodModel } from '../data/food.model';
import { AddFoodsController } from '../domain/add_foods.controller';
import { BottomBarWidget } from './bottom_bar.widget';
import { findWithCamera } from './camera_action.dialog';
import { CardButton } from './card_button';
import { FoodCardWidget } from './food_card.widget';
import { CardList, PickingScreen } from './picking_screen';

interface PageArguments {
  isFromRecipe?: boolean;
}

export const page = ({ isFromRecipe = false }: PageArguments = {}): Page<readonly FoodModel[]> => {
  const controller = new AddFoodsController(isFromRecipe);
  return { Screen: AddFoodsScreen, controller, whileOpen: () => loadFavorites(controller) };
};

/** While the screen is open. */
function loadFavorites(controller: AddFoodsController) {
  controller.getFavoritesFoods().catch(Utils.logFailure);
  return Debounce.stop;
}

/** Picks the foods of a meal, or the ingredients of a recipe. */
function AddFoodsScreen() {
  const texts = useLocalizations();
  const controller = useRouteController(AddFoodsController);
  const { isFromRecipe, isBarcode, isGuess, selectedFoods } = controller;

  function search(text: string) {
    controller.setSearchBarFoodInput(text);
    Debounce.start(() => void controller.searchFoodSuggestion().catch(Utils.logFailure));
  }
  type Nothing = 'noFoods' | 'unknownProduct' | 'noneSelected' | 'noFavorites';
  const list = (foods: readonly FoodModel[], nothing: Nothing) => (
    <CardList nothing={texts.text(`nutrition.food.content.${nothing}`)}>
      {foods.map((food) => (
        <FoodCardWidget key={food.barcode} food={food} controller={controller} />
      ))}
    </CardList>
  );

  return (
    <PickingScreen
      title={texts.text(isFromRecipe ? 'nutrition.recipe.add.form.addFoods' : 'nutrition.food.title')}
      search={{
        hint: texts.text('nutrition.food.content.search'),
        text: controller.searchBarFoodInput,
        onChanged: search,
        onEnd: () => controller.resetSearchBarFoodInput(),
        // Whoever corrects what the camera has found begins anew.
        isSelectedByTap: isBarcode || isGuess,
        button: (
          <CardButton
            asset="assets/images/camera.svg"
            label={texts.text('nutrition.camera.title')}
            onTap={() => void findWithCamera(controller).catch(Utils.logFailure)}
          />
        ),
      }}
      viewState={controller.viewState}
      onRetry={() => void controller.retry().catch(Utils.logFailure)}
      results={
        <>
          {isGuess && <SeenByCamera food={controller.searchBarFoodInput} />}
          {list(controller.suggestedFoods, isBarcode ? 'unknownProduct' : 'noFoods')}
        </>
      }
      own={{
        selected: {
          name: texts.text('nutrition.food.tabs.selected'),
          list: list(selectedFoods, 'noneSelected'),
        },
        favorite: {
          name: texts.text('nutrition.food.tabs.favorite'),
          list: list(controller.favoriteFoods, 'noFavorites'),
        },
      }}
      totals={<BottomBarWidget foods={selectedFoods} isFromRecipe={isFromRecipe} />}
      isEmpty={controller.showDefaultTabs}
      tips={[
        texts.text('nutrition.food.tips.search'),
        texts.text('nutrition.food.tips.check'),
        texts.text('nutrition.food.tips.add'),
      ]}
    />
  );
}

/** Insulin may follow a food that the camera has taken for another. */
function SeenByCamera({ food }: { food: string }) {
  const text = useLocalizations().textWithVariables('nutrition.camera.content.seen', { X: food });
  useEffect(() => announce(text), [text]);
  return <p className="pb-12 font-semibold">{text}</p>;
}

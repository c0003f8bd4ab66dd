import { useState } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { Debounce } from '@/core/domain/debounce';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { AppImage } from '@/core/ui/app_image';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { CustomSearchBar } from '@/core/ui/custom_searchbar';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import type { FoodModel } from '../data/food.model';
import { AddFoodsController } from '../domain/add_foods.controller';
import { BottomBarWidget } from './bottom_bar.widget';
import { FoodCardWidget } from './food_card.widget';

interface PageArguments {
  isFromRecipe?: boolean;
}

export const page = ({ isFromRecipe = false }: PageArguments = {}): Page<readonly FoodModel[]> => {
  const controller = new AddFoodsController(isFromRecipe);
  return { Screen: AddFoodsScreen, controller, whileOpen: () => loadFavorites(controller) };
};

const tabs = ['selected', 'favorite'] as const;
type Tab = (typeof tabs)[number];

/** While the screen is open. */
function loadFavorites(controller: AddFoodsController) {
  controller.getFavoritesFoods().catch(Utils.logFailure);
  return Debounce.stop;
}

/** Picks the foods of a meal, or the ingredients of a recipe. */
function AddFoodsScreen() {
  const texts = useLocalizations();
  const controller = useRouteController(AddFoodsController);
  const [tab, setTab] = useState<Tab>('favorite');
  const { showDefaultTabs, isSearchingFood, selectedFoods, isFromRecipe } = controller;
  const showsOwnFoods = !showDefaultTabs && !isSearchingFood;

  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget title={texts.text('nutrition.food.title')} leading={<BackButtonAppBarWidget />} />
      <div className="px-20 py-8">
        <Search controller={controller} />
      </div>
      {showsOwnFoods && <Tabs selected={tab} onSelect={setTab} />}
      <div className="min-h-0 grow overflow-y-auto px-20 py-12">
        <Content controller={controller} tab={tab} />
      </div>
      {showsOwnFoods && <BottomBarWidget foods={selectedFoods} isFromRecipe={isFromRecipe} />}
    </main>
  );
}

function Search({ controller }: { controller: AddFoodsController }) {
  const texts = useLocalizations();
  function change(text: string) {
    controller.setSearchBarFoodInput(text);
    Debounce.start(() => void controller.searchFoodSuggestion().catch(Utils.logFailure));
  }
  return (
    <CustomSearchBar
      hint={texts.text('nutrition.food.content.search')}
      visible
      initialText={controller.searchBarFoodInput}
      onChanged={change}
      suffix={
        controller.isSearchingFood && (
          <button
            type="button"
            className="grid size-48 place-items-center"
            aria-label={texts.text('nutrition.food.content.endSearch')}
            onClick={() => controller.resetSearchBarFoodInput()}
          >
            <AppImage asset="assets/images/close.svg" className="size-24" />
          </button>
        )
      }
    />
  );
}

function Tabs({ selected, onSelect }: { selected: Tab; onSelect: (tab: Tab) => void }) {
  const texts = useLocalizations();
  return (
    <div className="flex shrink-0 px-20" role="tablist">
      {tabs.map((tab) => (
        <button
          key={tab}
          type="button"
          role="tab"
          className="min-h-48 flex-1 border-main-blue/15 border-b-2 font-semibold text-readable-blue aria-selected:border-readable-blue"
          aria-selected={tab === selected}
          onClick={() => onSelect(tab)}
        >
          {texts.text(`nutrition.food.tabs.${tab}`)}
        </button>
      ))}
    </div>
  );
}

function Content({ controller, tab }: { controller: AddFoodsController; tab: Tab }) {
  const texts = useLocalizations();
  const { viewState, isSearchingFood, suggestedFoods, showDefaultTabs } = controller;
  if (viewState === ViewState.busy) return <LoadingIndicator />;
  if (viewState === ViewState.error) {
    return <LoadingFailure onRetry={() => void controller.retry().catch(Utils.logFailure)} />;
  }
  if (isSearchingFood) {
    const nothing = texts.text('nutrition.food.content.noFoods');
    return <FoodList foods={suggestedFoods} nothing={nothing} controller={controller} />;
  }
  if (showDefaultTabs) return <HowItWorks />;
  const foods = tab === 'selected' ? controller.selectedFoods : controller.favoriteFoods;
  const nothing = texts.text(`nutrition.food.content.${tab === 'selected' ? 'noneSelected' : 'noFavorites'}`);
  return <FoodList foods={foods} nothing={nothing} controller={controller} />;
}

interface FoodListProps {
  foods: readonly FoodModel[];
  /** What is said when there are none. */
  nothing: string;
  controller: AddFoodsController;
}

function FoodList({ foods, nothing, controller }: FoodListProps) {
  if (foods.length === 0) return <p className="pt-48 text-center">{nothing}</p>;
  return (
    <ul className="flex flex-col gap-12">
      {foods.map((food) => (
        <FoodCardWidget key={food.barcode} food={food} controller={controller} />
      ))}
    </ul>
  );
}

function HowItWorks() {
  const texts = useLocalizations();
  return (
    <div className="flex flex-col items-center gap-16 pt-24">
      <AppImage asset="assets/images/calories.svg" className="size-120 text-main-blue/50" />
      <ol className="flex list-decimal flex-col gap-12 pl-24">
        <li>{texts.text('nutrition.food.tips.search')}</li>
        <li>{texts.text('nutrition.food.tips.check')}</li>
        <li>{texts.text('nutrition.food.tips.add')}</li>
      </ol>
    </div>
  );
}

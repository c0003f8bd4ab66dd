import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import * as Utils from '@/utils/utils';
import type { FoodModel } from '../data/food.model';
import { toCarbohydrates, totalOf } from '../domain/carbohydrates.model';
import { CalculateBolusRow } from './calculate_bolus_row';

interface BottomBarWidgetProps {
  /** The ones that are picked. */
  foods: readonly FoodModel[];
  /** They become the ingredients of a recipe: the screen answers them. */
  isFromRecipe: boolean;
}

/** Adds up the picked foods, and leads on with them. */
export function BottomBarWidget({ foods, isFromRecipe }: BottomBarWidgetProps) {
  const texts = useLocalizations();
  const route = useRoute();

  function goOn() {
    if (isFromRecipe) route.close(foods);
    else {
      const carbohydrates = toCarbohydrates(foods);
      rootNavigator.pushNamed('/add_carbohydrates', { carbohydrates }).catch(Utils.logFailure);
    }
  }

  return (
    <footer className="shrink-0 border-main-blue/30 border-t bg-white px-20 pt-12 pb-safe-12">
      {foods.length > 0 && (
        <>
          <p className="flex justify-between gap-8">
            {texts.text('nutrition.food.insulin.content.totalCarbs')}
            <b className="shrink-0">{totalOf(foods, 'carbs').toFixed(2)} g</b>
          </p>
          <CalculateBolusRow foods={foods} />
        </>
      )}
      <AppButtonWidget text={texts.text('nutrition.food.insulin.button.continue')} onTap={goOn} />
    </footer>
  );
}

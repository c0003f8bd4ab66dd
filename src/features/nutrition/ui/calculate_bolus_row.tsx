import { useRef, useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { AppImage } from '@/core/ui/app_image';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import type { FoodModel } from '../data/food.model';
import { totalOf } from '../domain/carbohydrates.model';
import { CalculateBolusDialog } from './calculate_bolus.dialog';
import { checkPatient, explain, reportFailure } from './check_patient';

/** Leads to the insulin for these foods, unless something that it depends on is unknown. */
export function CalculateBolusRow({ foods }: { foods: readonly FoodModel[] }) {
  const texts = useLocalizations();
  const route = useRoute();
  const [isLoading, setLoading] = useState(false);
  /** Another food may be picked while the server is busy. */
  const picked = useRef(foods);
  picked.current = foods;

  async function start() {
    setLoading(true);
    const basis = await checkPatient(route).finally(() => setLoading(false));
    if (!basis) return;
    const unknown = picked.current.find(({ nutriments: { carbs } }) => carbs === null || carbs < 0);
    if (unknown) {
      const variables = { X: unknown.name };
      return explain(
        texts.text('nutrition.food.insulin.form.carbs'),
        texts.textWithVariables('nutrition.food.insulin.content.unknownCarbs', variables),
      );
    }
    const carbs = totalOf(picked.current, 'carbs').toFixed(2);
    return rootNavigator.showDialog(() => <CalculateBolusDialog carbs={carbs} glucose={basis.glucose} />);
  }

  return (
    <button
      type="button"
      className="flex min-h-48 w-full items-center justify-between gap-8 text-left font-semibold text-readable-blue"
      aria-busy={isLoading}
      onClick={() => isLoading || void start().catch(reportFailure(route))}
    >
      {texts.text('nutrition.food.insulin.content.calculate')}
      <span className="size-24 shrink-0">
        {isLoading ? (
          <LoadingIndicator size={24} />
        ) : (
          <AppImage asset="assets/images/right-arrow.svg" className="size-24" />
        )}
      </span>
    </button>
  );
}

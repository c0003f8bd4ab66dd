import { getIt } from '@/core/injection/get_it';
import { appLocalizations } from '@/core/localization/app_localizations';
import { rootNavigator } from '@/core/navigation/navigator';
import { MessageType } from '@/core/ui/message_type';
import { MeasurementController } from '@/features/measurements/domain/measurement.controller';
import * as Utils from '@/utils/utils';
import type { FoodModel } from '../data/food.model';
import { totalOf } from '../domain/carbohydrates.model';
import { lowGlucose, recentGlucose } from '../domain/glucose_reading';
import { CalculateBolusDialog } from './calculate_bolus.dialog';
import { RetakeMeasurementDialog } from './retake_measurement.dialog';

const refuse = (reason: string) => Utils.showMessageDialog(reason, MessageType.error);

/** Computes the insulin for these foods, unless something that it depends on is unknown. */
export async function startBolusAdvice(foods: readonly FoodModel[]) {
  const glucose = recentGlucose(getIt(MeasurementController).lastMeasurements);
  if (!glucose) return rootNavigator.showDialog(() => <RetakeMeasurementDialog />);
  if (glucose.value < lowGlucose) {
    return refuse(
      appLocalizations.textWithVariables('nutrition.food.insulin.content.low', { X: glucose.value }),
    );
  }
  const unknown = foods.find(({ nutriments: { carbs } }) => carbs === null || carbs < 0);
  if (unknown) {
    return refuse(
      appLocalizations.textWithVariables('nutrition.food.insulin.content.unknownCarbs', { X: unknown.name }),
    );
  }
  const carbs = totalOf(foods, 'carbs').toFixed(2);
  return rootNavigator.showDialog(() => <CalculateBolusDialog carbs={carbs} glucose={glucose} />);
}

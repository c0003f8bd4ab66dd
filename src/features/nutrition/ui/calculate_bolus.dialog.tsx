import { useRef, useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { DialogCard } from '@/core/ui/dialog_card';
import * as Utils from '@/utils/utils';
import { type GlucoseReading, isRecent } from '../domain/glucose_reading';
import { InsulinController } from '../domain/insulin.controller';
import { NutrimentInputWidget } from './nutriment_input.widget';
import { RecommendInsulinDialog } from './recommend_insulin.dialog';
import { RetakeMeasurementDialog } from './retake_measurement.dialog';

interface CalculateBolusDialogProps {
  /** Of the meal, in grams. */
  carbs: string;
  glucose: GlucoseReading;
}

/** Shows what the insulin for a meal is computed from, and lets the patient set what is their own. */
export function CalculateBolusDialog({ carbs, glucose }: CalculateBolusDialogProps) {
  const texts = useLocalizations();
  const route = useRoute();
  const form = useRef<HTMLFormElement>(null);
  const [insulin] = useState(() => new InsulinController(carbs));
  const current = String(glucose.value);
  const { settings } = insulin;
  const needs = (isPossible: (text: string) => boolean, message: TextKey) => (text: string) =>
    isPossible(text) ? undefined : texts.text(message);

  function calculate() {
    if (!form.current?.reportValidity()) return;
    const units = insulin.insulinToTake(current);
    const isAdvice = units !== null && isRecent(glucose);
    route.close();
    rootNavigator
      .showDialog(() =>
        isAdvice ? (
          <RecommendInsulinDialog units={units} insulin={insulin} glucose={glucose} />
        ) : (
          <RetakeMeasurementDialog />
        ),
      )
      .catch(Utils.logFailure);
  }

  return (
    <DialogCard
      title={texts.text('nutrition.food.insulin.content.calculate')}
      closesOnRight
      className="max-h-full"
    >
      <form
        ref={form}
        className="flex min-h-0 flex-col gap-12 overflow-y-auto px-16 pb-12 *:shrink-0"
        onSubmit={(event) => event.preventDefault()}
      >
        <NutrimentInputWidget
          label={texts.text('nutrition.food.insulin.form.carbs')}
          unit="g"
          value={carbs}
          readOnly
        />
        <NutrimentInputWidget
          label={`${texts.text('nutrition.food.insulin.form.glucose')}, ${Utils.getSchedulingTimeString(glucose.date)}`}
          unit="mg/dL"
          value={current}
          readOnly
        />
        <NutrimentInputWidget
          label={texts.text('nutrition.food.insulin.form.targetGlucose')}
          unit="mg/dL"
          value={settings.targetGlucose}
          validator={needs(InsulinController.isTarget, 'nutrition.food.insulin.targetValidator')}
          onChanged={(text) => insulin.updateTargetGlucose(text)}
        />
        <NutrimentInputWidget
          label={texts.text('nutrition.food.insulin.form.insulinCarbsRatio')}
          unit="g"
          value={settings.ratio}
          validator={needs(InsulinController.isPerUnit, 'nutrition.food.insulin.validator')}
          onChanged={(text) => insulin.updateRatio(text)}
        />
        <NutrimentInputWidget
          label={texts.text('nutrition.food.insulin.form.insulinSensitivity')}
          unit="mg/dL"
          value={settings.sensitivity}
          textInputAction="go"
          validator={needs(InsulinController.isPerUnit, 'nutrition.food.insulin.validator')}
          onChanged={(text) => insulin.updateSensitivity(text)}
        />
      </form>
      <footer className="px-48 pt-4 pb-16">
        <AppButtonWidget text={texts.text('nutrition.food.insulin.button.calculate')} onTap={calculate} />
      </footer>
    </DialogCard>
  );
}

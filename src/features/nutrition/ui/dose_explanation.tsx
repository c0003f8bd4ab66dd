import { useLocalizations } from '@/core/domain/use_controller';
import * as Utils from '@/utils/utils';
import type { AdviceBasis } from '../domain/advice_basis';
import type { InsulinController } from '../domain/insulin.controller';
import type { Reading } from '../domain/reading';

/** A second dose on top of an earlier one can be too much. */
export function EarlierInsulin({ activeInsulin, hasClockChanged }: AdviceBasis) {
  const texts = useLocalizations();
  const look = 'rounded-8 bg-alert/10 px-12 py-8 font-semibold';
  const variables = activeInsulin && {
    doseUnits: activeInsulin.units,
    doseTime: Utils.getSchedulingTimeString(activeInsulin.lastTaken),
  };
  return (
    <>
      {variables && (
        <>
          {/* Foods stay picked after their dose, or are picked anew with the dessert: they would be counted twice. */}
          <p className={look}>{texts.text('nutrition.food.insulin.content.sameFoods')}</p>
          <p className={look}>
            {texts.textWithVariables('nutrition.food.insulin.content.stillActive', variables)}
          </p>
        </>
      )}
      {hasClockChanged && <p className={look}>{texts.text('nutrition.food.insulin.content.clockChanged')}</p>}
    </>
  );
}

/** All that the dose follows from. */
export function Numbers({ glucose, insulin }: { glucose: Reading; insulin: InsulinController }) {
  const texts = useLocalizations();
  const { carbs, settings } = insulin;
  const time = Utils.getSchedulingTimeString(glucose.date);
  const name = (key: 'carbs' | 'glucose' | 'targetGlucose' | 'insulinCarbsRatio' | 'insulinSensitivity') =>
    texts.text(`nutrition.food.insulin.form.${key}`);
  const numbers = [
    [name('carbs'), `${carbs} g`],
    [`${name('glucose')}, ${time}`, `${glucose.value} mg/dL`],
    [name('targetGlucose'), `${settings.targetGlucose} mg/dL`],
    [name('insulinCarbsRatio'), `${settings.ratio} g`],
    [name('insulinSensitivity'), `${settings.sensitivity} mg/dL`],
  ];
  return (
    <>
      <p className="font-semibold">{texts.text('nutrition.food.insulin.check.question')}</p>
      <dl className="flex flex-col gap-4">
        {numbers.map(([label, number]) => (
          <div key={label} className="flex justify-between gap-8">
            <dt>{label}</dt>
            <dd className="shrink-0 font-bold">{number}</dd>
          </div>
        ))}
      </dl>
    </>
  );
}

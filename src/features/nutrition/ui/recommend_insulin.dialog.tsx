import { useRef, useState } from 'react';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { useRoute } from '@/core/navigation/route_context';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { DialogCard } from '@/core/ui/dialog_card';
import { MessageType } from '@/core/ui/message_type';
import { MeasurementController } from '@/features/measurements/domain/measurement.controller';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import * as Utils from '@/utils/utils';
import type { GlucoseReading } from '../domain/glucose_reading';
import type { InsulinController } from '../domain/insulin.controller';
import { activeInsulin, insulinDose, sendInsulinDose } from '../domain/insulin_dose';

interface RecommendInsulinDialogProps {
  units: number;
  /** What they were computed from. */
  insulin: InsulinController;
  glucose: GlucoseReading;
}

/** Suggests a dose. One that the patient accepts goes into the record. */
export function RecommendInsulinDialog({ units, insulin, glucose }: RecommendInsulinDialogProps) {
  const texts = useLocalizations();
  const route = useRoute();
  const name = texts.text('nutrition.food.insulin.content.insulinName');
  return (
    <DialogCard
      title={texts.text('nutrition.food.insulin.content.suggested')}
      closesOnRight
      className="max-h-full"
    >
      <div className="flex min-h-0 flex-col gap-12 overflow-y-auto px-20 pb-12">
        <p className="text-center font-bold text-24 text-readable-blue">
          {`${name}:  ${units} ${texts.text('nutrition.food.insulin.content.units')}`}
        </p>
        <StillActive />
        <Calculation insulin={insulin} glucose={glucose} />
        <p>{texts.text('nutrition.food.insulin.content.automaticSend')}</p>
      </div>
      <footer className="flex flex-col items-center px-48 pt-4 pb-8">
        <AcceptButton units={units} />
        <button
          type="button"
          className="min-h-48 px-16 font-semibold text-readable-blue"
          onClick={() => route.close()}
        >
          {texts.text('nutrition.food.insulin.button.insulinReject')}
        </button>
      </footer>
    </DialogCard>
  );
}

/** A second dose on top of an earlier one can be too much. */
function StillActive() {
  const texts = useLocalizations();
  // The last measurements may still be on their way.
  const { lastMeasurements } = useController(getIt(MeasurementController));
  const [openedAt] = useState(() => new Date());
  const earlier = activeInsulin(lastMeasurements, openedAt);
  // The dose that is accepted here doesn't warn of itself.
  if (!earlier || earlier.date > openedAt) return null;
  const variables = { doseUnits: earlier.units, doseTime: Utils.getSchedulingTimeString(earlier.date) };
  return (
    <p className="rounded-8 bg-alert/10 px-12 py-8 font-semibold">
      {texts.textWithVariables('nutrition.food.insulin.content.stillActive', variables)}
    </p>
  );
}

function Calculation({ insulin, glucose }: Omit<RecommendInsulinDialogProps, 'units'>) {
  const texts = useLocalizations();
  const { carbs, settings } = insulin;
  const exact = insulin.exactDose(String(glucose.value)) ?? 0;
  const time = Utils.getSchedulingTimeString(glucose.date);
  const rows = [
    [texts.text('nutrition.food.insulin.form.carbs'), `${carbs} g`],
    [`${texts.text('nutrition.food.insulin.form.glucose')}, ${time}`, `${glucose.value} mg/dL`],
    [texts.text('nutrition.food.insulin.form.targetGlucose'), `${settings.targetGlucose} mg/dL`],
    [texts.text('nutrition.food.insulin.form.insulinCarbsRatio'), `${settings.ratio} g`],
    [texts.text('nutrition.food.insulin.form.insulinSensitivity'), `${settings.sensitivity} mg/dL`],
    [texts.text('nutrition.food.insulin.content.exact'), exact.toFixed(2)],
  ];
  return (
    <dl className="rounded-8 bg-main-blue/10 px-12 py-8 text-14">
      {rows.map(([label, value]) => (
        <div key={label} className="flex justify-between gap-8 py-2">
          <dt>{label}</dt>
          <dd className="shrink-0 font-semibold">{value}</dd>
        </div>
      ))}
    </dl>
  );
}

function AcceptButton({ units }: { units: number }) {
  const texts = useLocalizations();
  const route = useRoute();
  const [isSaving, setSaving] = useState(false);
  /** Stays the same when it has to be sent again. */
  const dose = useRef<MeasurementDataModel>(null);

  async function saveInsulinMeasurement() {
    setSaving(true);
    dose.current ??= insulinDose(units);
    const isSaved = await sendInsulinDose(dose.current);
    setSaving(false);
    if (!isSaved) {
      return Utils.showMessageDialog(
        texts.text('nutrition.food.insulin.content.notSaved'),
        MessageType.error,
      );
    }
    getIt(MeasurementController).getLastMeasurements().catch(Utils.logFailure);
    route.close();
  }

  return (
    <AppButtonWidget
      text={texts.text('nutrition.food.insulin.button.insulinAccept')}
      isLoading={isSaving}
      onTap={() => void saveInsulinMeasurement().catch(Utils.logFailure)}
    />
  );
}

import { appLocalizations } from '@/core/localization/app_localizations';
import { rootNavigator } from '@/core/navigation/navigator';
import type { RouteEntry } from '@/core/navigation/route_entry';
import { MessageType } from '@/core/ui/message_type';
import { TextDialog } from '@/core/ui/text.dialog';
import { TwoAnswersDialog } from '@/core/ui/two_answers.dialog';
import * as Utils from '@/utils/utils';
import { type AdviceBasis, loadAdviceBasis } from '../domain/advice_basis';
import { type Doubt, settleDoubt } from '../domain/glucose_doubt';
import { lowGlucose } from '../domain/glucose_reading';
import { RetakeMeasurementDialog } from './retake_measurement.dialog';

/** Says why there is no advice, and stays until it has been read: somebody with a low glucose is slow. */
export const explain = (title: string, text: string) =>
  void rootNavigator.showDialog(() => <TextDialog title={title} text={text} />, { isDismissible: false });

/** Undefined when the patient has closed the question. */
function askWhetherNew(value: number, doubt: Doubt) {
  const texts = appLocalizations;
  return rootNavigator.showDialog<boolean>(() => (
    <TwoAnswersDialog
      question={texts.textWithVariables(`nutrition.food.insulin.doubt.${doubt}`, { X: value })}
      answers={[
        { value: true, text: texts.text('nutrition.food.insulin.doubt.isNew') },
        { value: false, text: texts.text('nutrition.food.insulin.doubt.isOld') },
      ]}
    />
  ));
}

/**
 * What a dose depends on at this moment. Null when insulin can't be advised, which a dialog explains, and for
 * somebody who has left the screen or dialog that asks. Throws when it can't be loaded.
 */
export async function checkPatient(asking: RouteEntry): Promise<AdviceBasis | null> {
  const basis = await loadAdviceBasis();
  if (rootNavigator.entries.at(-1) !== asking) return null;
  if (!basis) {
    void rootNavigator.showDialog(() => <RetakeMeasurementDialog />);
    return null;
  }
  const { glucose, doubt } = basis;
  if (doubt) {
    const isNew = await askWhetherNew(glucose.value, doubt);
    if (isNew === undefined) return null;
    settleDoubt(glucose, isNew);
    // The question may have lain there for long.
    return checkPatient(asking);
  }
  if (glucose.value >= lowGlucose) return basis;
  explain(
    appLocalizations.text('nutrition.food.insulin.form.glucose'),
    appLocalizations.textWithVariables('nutrition.food.insulin.content.low', { X: glucose.value }),
  );
  return null;
}

/** Whoever has measured already must not be sent to do it again because the server can't be reached. */
export const reportFailure = (asking: RouteEntry) => (error: unknown) => {
  Utils.logFailure(error);
  if (rootNavigator.entries.at(-1) !== asking) return;
  Utils.showMessageDialog(appLocalizations.text('homeScreen.genericErrorMsg'), MessageType.error).catch(
    Utils.logFailure,
  );
};

import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { refuseBack, useBackGuard, useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import * as Utils from '@/utils/utils';
import { UtilizationOptionsController } from '../domain/utilization_options.controller';
import { UtilizationOptionsScreenOptions } from './utilization_options_screen_options';

export const page = (): Page => ({
  Screen: UtilizationOptionsScreen,
  controller: new UtilizationOptionsController(),
});

/** Stands between a patient's first sign-in and home. */
function UtilizationOptionsScreen() {
  const texts = useLocalizations();
  const controller = useRouteController(UtilizationOptionsController);
  useBackGuard(refuseBack);

  async function keepChoice() {
    await controller.setPreferences();
    await rootNavigator.replaceNamed('/home_screen');
  }

  function skip() {
    controller.setAllPreferences().catch(Utils.logFailure);
    rootNavigator.replaceNamed('/home_screen').catch(Utils.logFailure);
  }

  return (
    <main className="flex h-full flex-col items-center gap-16 overflow-y-auto px-20 pt-32 pb-20">
      <h1
        className="text-center font-bold text-26 text-readable-blue"
        data-testid="utilizationOptionsScreen.welcome"
      >
        {texts.text('utilizationOptionsScreen.welcome')}
      </h1>
      <p className="pb-8 text-center">{texts.text('utilizationOptionsScreen.help')}</p>
      <UtilizationOptionsScreenOptions
        icon="assets/images/measurement-option.svg"
        label={texts.text('utilizationOptionsScreen.measurement')}
        isSelected={controller.measurement}
        onTap={() => controller.toggleMeasurementOption()}
      />
      <UtilizationOptionsScreenOptions
        icon="assets/images/medication-option.svg"
        label={texts.text('utilizationOptionsScreen.medication')}
        isSelected={controller.medication}
        onTap={() => controller.toggleMedicationOption()}
      />
      <UtilizationOptionsScreenOptions
        icon="assets/images/appointment-option.svg"
        label={texts.text('utilizationOptionsScreen.appointment')}
        isSelected={controller.appointment}
        onTap={() => controller.toggleAppointmentOption()}
      />
      <div className="mt-auto flex w-full flex-col gap-8 pt-20">
        <AppButtonWidget
          text={texts.text('loginMethodScreen.confirm')}
          enabled={controller.hasChosen}
          isLoading={controller.viewState === ViewState.busy}
          onTap={() => void keepChoice().catch(Utils.logFailure)}
        />
        <button
          type="button"
          className="min-h-48 font-semibold text-dark-blue/75"
          data-testid="utilizationOptionsScreen.skip"
          onClick={skip}
        >
          {texts.text('utilizationOptionsScreen.skip')}
        </button>
      </div>
    </main>
  );
}

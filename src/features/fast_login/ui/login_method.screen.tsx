import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { refuseBack, useBackGuard } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { AppImage } from '@/core/ui/app_image';
import * as Utils from '@/utils/utils';
import { LoginMethodEnum } from '../data/fast_login_method.model';
import { LocalAuthenticationController } from '../domain/local_authentication.controller';
import { screenAfterFastLogin } from './confirmation';
import { openConfirmation } from './open_confirmation';

export const page = (): Page => ({ Screen: LoginMethodScreen });

/** Offers a way in without a password, after the first sign-in. */
function LoginMethodScreen() {
  const texts = useLocalizations();
  const controller = useController(getIt(LocalAuthenticationController));
  const { selected } = controller.fastLoginMethod;
  useBackGuard(refuseBack);

  function skip() {
    controller.forgetChoice();
    rootNavigator.replaceNamed(screenAfterFastLogin()).catch(Utils.logFailure);
  }

  return (
    <main className="flex h-full flex-col gap-16 overflow-y-auto px-20 pt-48 pb-20">
      <h1 className="text-center font-bold text-26 text-readable-blue">
        {texts.text('loginMethodScreen.title')}
      </h1>
      <p className="text-balance pb-16 text-center">{texts.text('loginMethodScreen.description')}</p>
      {controller.isBiometricsAvailable && (
        <>
          <MethodRow method={LoginMethodEnum.biometric} label={texts.text('loginMethodScreen.biometrics')} />
          <p className="-mt-8 text-center text-14">{texts.text('loginMethodScreen.biometricsDetails')}</p>
        </>
      )}
      <MethodRow method={LoginMethodEnum.pattern} label={texts.text('loginMethodScreen.lockScreen')} />
      <MethodRow method={LoginMethodEnum.pin} label={texts.text('loginMethodScreen.pin')} />
      <div className="mt-auto flex flex-col gap-8 pt-20">
        <AppButtonWidget
          text={texts.text('loginMethodScreen.confirm')}
          enabled={selected !== undefined}
          isLoading={controller.viewState === ViewState.busy}
          onTap={() =>
            selected && openConfirmation(selected, { navigateAfter: true }).catch(Utils.logFailure)
          }
        />
        <button
          type="button"
          className="min-h-48 font-semibold text-readable-blue"
          data-testid="loginMethodScreen.skip"
          onClick={skip}
        >
          {texts.text('loginMethodScreen.skip')}
        </button>
      </div>
    </main>
  );
}

function MethodRow({ method, label }: { method: LoginMethodEnum; label: string }) {
  const controller = useController(getIt(LocalAuthenticationController));
  const isOn = controller.fastLoginMethod[method];
  return (
    <button
      type="button"
      className={`flex min-h-64 w-full shrink-0 items-center justify-between gap-16 rounded-32 px-20 py-8 text-left font-semibold ${isOn ? 'bg-readable-blue text-white' : 'bg-main-blue/15'}`}
      aria-pressed={isOn}
      onClick={() => controller.toggleFastLoginMethod(method)}
    >
      {label}
      <AppImage
        asset={isOn ? 'assets/images/option-selected.svg' : 'assets/images/option-empty.svg'}
        className="size-32"
      />
    </button>
  );
}

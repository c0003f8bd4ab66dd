import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { translateErrorCode } from '../domain/error_code';
import { LoginController } from '../domain/login.controller';

export function LoginScreen() {
  const texts = useLocalizations();
  const controller = useController(getIt(LoginController));

  async function signIn() {
    if (await controller.handleSignIn()) await rootNavigator.replaceNamed('/home_screen');
  }

  return (
    <main className="flex h-full flex-col gap-16 overflow-y-auto px-20 py-48">
      {controller.viewState === ViewState.error && (
        <p className="text-error-red" role="alert">
          {translateErrorCode(controller.errorCode, texts, controller.selectedInstance?.name ?? '')}
        </p>
      )}
      <input
        className="h-48 rounded-20 bg-main-blue/10 px-16"
        aria-label={texts.text('loginScreen.userHintText')}
        value={controller.username}
        onChange={(event) => controller.setUsername(event.target.value)}
      />
      <input
        className="h-48 rounded-20 bg-main-blue/10 px-16"
        type="password"
        aria-label={texts.text('loginScreen.passwordHintText')}
        value={controller.password}
        onChange={(event) => controller.setPassword(event.target.value)}
      />
      <AppButtonWidget
        text={texts.text('loginScreen.signInButtonText')}
        enabled={controller.canLogIn}
        isLoading={controller.viewState === ViewState.busy}
        onTap={signIn}
      />
    </main>
  );
}

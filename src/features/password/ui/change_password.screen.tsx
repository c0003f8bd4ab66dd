import type { ReactNode } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useBackGuard, useRoute, useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { rememberPerson } from '@/core/session/remember_person';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { AppImage } from '@/core/ui/app_image';
import { CloseButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { MessageType } from '@/core/ui/message_type';
import { PasswordInputWidget } from '@/core/ui/password_input.widget';
import { SignOutButton } from '@/features/login/ui/sign_out_button';
import * as Utils from '@/utils/utils';
import { ChangePasswordController } from '../domain/change_password.controller';
import { PasswordRequirements } from './password_requirements';
import { PasswordRequirementsDialog } from './password_requirements.dialog';
import { PasswordStrengthChecker } from './password_strength_checker';

interface PageArguments {
  currentPasswordKey: string;
  firstTimeLoginKey: boolean;
}

export const page = ({ currentPasswordKey, firstTimeLoginKey }: PageArguments): Page => {
  const controller = new ChangePasswordController(currentPasswordKey, firstTimeLoginKey);
  return { Screen: ChangePasswordScreen, controller, whileOpen: () => loadRules(controller) };
};

function ChangePasswordScreen() {
  const controller = useRouteController(ChangePasswordController);
  const texts = useLocalizations();
  const route = useRoute();
  const { firstTimeLogin } = controller;
  useBackGuard(() => !firstTimeLogin);

  async function save() {
    const person = rememberPerson();
    const answer = await controller.changePassword();
    await rootNavigator.untilOnTop(route);
    if (!person.isSignedIn()) return;
    if (answer?.success) {
      if (firstTimeLogin) rootNavigator.replaceNamed('/login_method_screen').catch(Utils.logFailure);
      else route.close();
      await Utils.showMessageDialog(texts.text('changePasswordScreen.success'), MessageType.success);
    } else {
      const reason = answer?.message || texts.text('changePasswordScreen.error');
      await Utils.showMessageDialog(reason, MessageType.error);
    }
  }

  return (
    <main className="flex h-full flex-col">
      <CustomAppBarWidget
        title={texts.text('changePasswordScreen.title')}
        leading={firstTimeLogin ? undefined : <CloseButtonAppBarWidget />}
      />
      <form className="min-h-0 grow overflow-y-auto px-40 pt-58 pb-20" noValidate>
        {firstTimeLogin && (
          <p className="pb-24 text-center text-18">{texts.text('changePasswordScreen.chooseOwn')}</p>
        )}
        {controller.asksForCurrentPassword && (
          <div className="pb-16">
            <PasswordInputWidget
              hint={texts.text('changePasswordScreen.current')}
              value={controller.currentPassword}
              onChanged={(password) => controller.setCurrentPassword(password)}
              isVisible={controller.currentVisible}
              onToggleVisible={() => controller.toggleCurrentPasswordVisible()}
              isInvalid={controller.isCurrentPasswordWrong}
              textInputAction="next"
              autoComplete="current-password"
            />
            {controller.isCurrentPasswordWrong && (
              <FieldError>{texts.text('changePasswordScreen.currentError')}</FieldError>
            )}
          </div>
        )}
        <PasswordInputWidget
          hint={texts.text('changePasswordScreen.new')}
          value={controller.newPassword}
          onChanged={(password) => controller.setNewPassword(password)}
          isVisible={controller.newVisible}
          onToggleVisible={() => controller.toggleNewPasswordVisible()}
          textInputAction="next"
          autoComplete="new-password"
        />
        <div className="py-8">
          <PasswordStrengthChecker
            strength={controller.strength}
            missing={
              controller.strongPasswordEnforced && !controller.isStrongEnough ? (
                <PasswordRequirements controller={controller} onlyMissing />
              ) : undefined
            }
            trailing={<RequirementsButton controller={controller} />}
          />
        </div>
        <PasswordInputWidget
          hint={texts.text('changePasswordScreen.confirm')}
          value={controller.confirmation}
          onChanged={(password) => controller.setConfirmation(password)}
          isVisible={controller.confirmationVisible}
          onToggleVisible={() => controller.toggleConfirmationVisible()}
          isInvalid={controller.passwordsDoNotMatch}
          textInputAction="done"
          autoComplete="new-password"
        />
        {controller.passwordsDoNotMatch && (
          <FieldError>{texts.text('changePasswordScreen.mustMatch')}</FieldError>
        )}
        <div className="flex flex-col gap-16 pt-24">
          <AppButtonWidget
            text={texts.text('changePasswordScreen.keep')}
            enabled={controller.canChangePassword}
            isLoading={controller.viewState === ViewState.busy}
            onTap={save}
          />
          {firstTimeLogin && <SignOutButton />}
        </div>
      </form>
    </main>
  );
}

const FieldError = ({ children }: { children: ReactNode }) => (
  <p className="min-h-32 pt-4 pl-20 text-13 text-alert">{children}</p>
);

function RequirementsButton({ controller }: { controller: ChangePasswordController }) {
  const texts = useLocalizations();
  return (
    <button
      type="button"
      className="-m-12 grid size-48 shrink-0 place-items-center text-readable-blue"
      aria-label={texts.text('changePasswordScreen.requirements')}
      onClick={() => rootNavigator.showDialog(() => <PasswordRequirementsDialog controller={controller} />)}
    >
      <AppImage asset="assets/images/information.svg" className="size-25" />
    </button>
  );
}

/** Whether the server insists on a strong password is known a moment after the screen has opened. */
function loadRules(controller: ChangePasswordController) {
  controller.passwordServiceRequirements().catch(Utils.logFailure);
  return () => {};
}

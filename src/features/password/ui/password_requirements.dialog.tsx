import { useController, useLocalizations } from '@/core/domain/use_controller';
import type { ChangePasswordController } from '../domain/change_password.controller';
import { PasswordRequirements } from './password_requirements';

export function PasswordRequirementsDialog({ controller }: { controller: ChangePasswordController }) {
  const texts = useLocalizations();
  const { strongPasswordEnforced } = useController(controller);
  return (
    <section className="absolute inset-0 m-auto h-fit max-h-full w-320 overflow-y-auto rounded-16 bg-white px-24 pt-24 pb-12">
      <h2 className="pb-20 font-bold text-18">
        {texts.text(
          strongPasswordEnforced
            ? 'changePasswordScreen.passwordStrengthTitle'
            : 'changePasswordScreen.passwordOptionalTitle',
        )}
      </h2>
      <PasswordRequirements controller={controller} />
    </section>
  );
}

import { useController, useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import type { ChangePasswordController } from '../domain/change_password.controller';

/** What makes a password strong, and how much of that the new one has. */
export function PasswordRequirementsDialog({ controller }: { controller: ChangePasswordController }) {
  const texts = useLocalizations();
  const { requirements, minimumLength, strongPasswordEnforced } = useController(controller);
  const characters = texts.textWithVariables('changePasswordScreen.atLeastCharacters', {
    minimumPasswordLenght: minimumLength,
  });
  return (
    <section className="absolute inset-0 m-auto h-fit max-h-full w-320 overflow-y-auto rounded-16 bg-white px-24 pt-24 pb-12">
      <h2 className="pb-20 font-bold text-18">
        {texts.text(
          strongPasswordEnforced
            ? 'changePasswordScreen.passwordStrengthTitle'
            : 'changePasswordScreen.passwordOptionalTitle',
        )}
      </h2>
      <ul>
        <ItemRequirementPassword2 isMet={requirements.hasMinimumLength} text={characters} />
        <ItemRequirementPassword2
          isMet={requirements.hasLowercase}
          text={texts.text('changePasswordScreen.atLeastLowercase')}
        />
        <ItemRequirementPassword2
          isMet={requirements.hasUppercase}
          text={texts.text('changePasswordScreen.atLeastUppercase')}
        />
        <ItemRequirementPassword2
          isMet={requirements.hasDigit}
          text={texts.text('changePasswordScreen.atLeastDigit')}
        />
        <ItemRequirementPassword2
          isMet={requirements.hasSpecialCharacter}
          text={texts.text('changePasswordScreen.atLeastSpecialCharacter')}
        />
      </ul>
    </section>
  );
}

export function ItemRequirementPassword2({ isMet, text }: { isMet: boolean; text: string }) {
  const texts = useLocalizations();
  return (
    <li className={`flex items-center gap-8 pb-12 ${isMet ? 'text-[#0b6c0e]' : 'text-alert'}`}>
      <AppImage
        asset={isMet ? 'assets/images/check.svg' : 'assets/images/close.svg'}
        className="size-10"
        label={texts.text(isMet ? 'changePasswordScreen.fulfilled' : 'changePasswordScreen.missing')}
      />
      {text}
    </li>
  );
}

import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { AppImage } from '@/core/ui/app_image';
import type { ChangePasswordController } from '../domain/change_password.controller';
import type { StrengthRequirements } from '../domain/password_strength';

const labels: Record<keyof StrengthRequirements, TextKey> = {
  hasMinimumLength: 'changePasswordScreen.atLeastCharacters',
  hasLowercase: 'changePasswordScreen.atLeastLowercase',
  hasUppercase: 'changePasswordScreen.atLeastUppercase',
  hasDigit: 'changePasswordScreen.atLeastDigit',
  hasSpecialCharacter: 'changePasswordScreen.atLeastSpecialCharacter',
};
const names = Object.keys(labels) as (keyof StrengthRequirements)[];

interface PasswordRequirementsProps {
  controller: ChangePasswordController;
  /** Leaves out what the new password has already. */
  onlyMissing?: boolean;
}

/** What makes a password strong, and how much of that the new one has. */
export function PasswordRequirements({ controller, onlyMissing = false }: PasswordRequirementsProps) {
  const texts = useLocalizations();
  const { requirements, minimumLength } = controller;
  return (
    <ul>
      {names
        .filter((name) => !onlyMissing || !requirements[name])
        .map((name) => (
          <ItemRequirementPassword2
            key={name}
            isMet={requirements[name]}
            text={texts.textWithVariables(labels[name], { minimumPasswordLenght: minimumLength })}
          />
        ))}
    </ul>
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

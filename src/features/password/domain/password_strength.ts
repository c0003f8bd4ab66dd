import type { TextKey } from '@/core/localization/text_key';

/** What a strong password has. */
export interface StrengthRequirements {
  hasMinimumLength: boolean;
  hasLowercase: boolean;
  hasUppercase: boolean;
  hasDigit: boolean;
  hasSpecialCharacter: boolean;
}

export const checkStrengthRequirements = (password: string, minimumLength: number): StrengthRequirements => ({
  hasMinimumLength: password.length >= minimumLength,
  hasLowercase: /[a-z]/.test(password),
  hasUppercase: /[A-Z]/.test(password),
  hasDigit: /[0-9]/.test(password),
  hasSpecialCharacter: /[^a-zA-Z0-9]/.test(password),
});

export enum PasswordStrength {
  weak = 'weak',
  medium = 'medium',
  strong = 'strong',
  strongest = 'strongest',
  secure = 'secure',
}

const levels = Object.values(PasswordStrength);

/** One level for each requirement that is met; none without any. */
export const calculate = (requirements: StrengthRequirements): PasswordStrength | null =>
  levels[Object.values(requirements).filter(Boolean).length - 1] ?? null;

/** How a level looks on the meter. */
export interface PasswordStrengthItem {
  /** How much of the bar is filled, from 0 to 1. */
  share: number;
  color: string;
  status: TextKey;
}

export const passwordStrengthItems: Record<PasswordStrength, PasswordStrengthItem> = {
  weak: { share: 0.15, color: '#f44336', status: 'changePasswordScreen.weak' },
  medium: { share: 0.4, color: '#ff9800', status: 'changePasswordScreen.medium' },
  strong: { share: 0.75, color: '#4caf50', status: 'changePasswordScreen.strong' },
  strongest: { share: 0.9, color: '#428845', status: 'changePasswordScreen.strong' },
  secure: { share: 1, color: '#0b6c0e', status: 'changePasswordScreen.secure' },
};

import type { ReactNode } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import { PasswordStrength, passwordStrengthItems } from '../domain/password_strength';

interface PasswordStrengthCheckerProps {
  strength: PasswordStrength | null;
  /** Stands in place of the word while the password would be refused, however strong it is. */
  missing?: ReactNode;
  /** Stands to the right of the bar. */
  trailing: ReactNode;
}

/** A bar that fills and changes its colour with the strength of a password, and says it in a word. */
export function PasswordStrengthChecker({ strength, missing, trailing }: PasswordStrengthCheckerProps) {
  const texts = useLocalizations();
  const item = strength && passwordStrengthItems[strength];
  return (
    <div className="flex items-start justify-between">
      <div className="w-[250px] min-w-0 pt-[3px]">
        <div
          className="h-[15px] rounded-[10px] border p-px transition-colors duration-600 ease-in-out"
          style={{ borderColor: item?.color ?? 'black' }}
        >
          <div
            className="h-full rounded-[10px] transition-[width,background-color] duration-600 ease-in-out"
            style={{ width: `${(item?.share ?? 0) * 100}%`, backgroundColor: item?.color }}
          />
        </div>
        <div className="flex min-h-[28px] items-center gap-[5px] pt-[5px] pl-px" role="status">
          {item && (missing ?? texts.text(item.status))}
          {strength === PasswordStrength.secure && (
            <AppImage asset="assets/images/check-circle.svg" className="size-20 text-[#0b6c0e]" />
          )}
        </div>
      </div>
      {trailing}
    </div>
  );
}

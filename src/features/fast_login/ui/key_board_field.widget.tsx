import type { ReactNode } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { AppImage } from '@/core/ui/app_image';
import { onPress } from './pressing';

interface KeyBoardFieldWidgetProps {
  onDigit: (digit: string) => void;
  onDelete: () => void;
  /** Starts the set-up over. */
  onReset?: () => void;
}

const digits = ['1', '2', '3', '4', '5', '6', '7', '8', '9'];

/** The keys on which a PIN is typed. */
export function KeyBoardFieldWidget({ onDigit, onDelete, onReset }: KeyBoardFieldWidgetProps) {
  const texts = useLocalizations();
  const digitKey = (digit: string) => (
    <Key key={digit} onPress={() => onDigit(digit)}>
      <span className="font-bold text-32">{digit}</span>
    </Key>
  );
  return (
    <div className="grid w-full max-w-340 grid-cols-3 gap-8 px-12">
      {digits.map(digitKey)}
      {onReset ? (
        <Key onPress={onReset}>
          <AppImage asset="assets/images/reload.svg" className="size-24" />
          <span className="text-13">{texts.text('localAuthScreen.reset')}</span>
        </Key>
      ) : (
        <span />
      )}
      {digitKey('0')}
      <Key onPress={onDelete} label={texts.text('localAuthScreen.deleteDigit')}>
        <AppImage asset="assets/images/clear.svg" className="size-32" />
      </Key>
    </div>
  );
}

interface KeyProps {
  onPress: () => void;
  label?: string;
  children: ReactNode;
}

const Key = ({ onPress: press, label, children }: KeyProps) => (
  <button
    type="button"
    className="flex h-72 touch-none select-none flex-col items-center justify-center rounded-16 bg-white/10 transition-colors active:bg-white/40 active:duration-0"
    aria-label={label}
    {...onPress(press)}
  >
    {children}
  </button>
);

import type { ReactNode } from 'react';
import { useLocalizations } from '../domain/use_controller';
import { useRoute } from '../navigation/route_context';
import { RoundButton } from './round_button';

interface WheelPanelProps {
  title: string;
  /** The check button was pressed; the panel closes right after. */
  onConfirm: () => void;
  /** What is chosen can't be taken; say why beside the wheels. */
  isRefused?: boolean;
  /** The wheels, side by side. */
  children: ReactNode;
}

/** A dialog's panel at the bottom of the screen, with wheels to choose from. */
export function WheelPanel({ title, onConfirm, isRefused, children }: WheelPanelProps) {
  const texts = useLocalizations();
  const route = useRoute();

  function confirm() {
    if (isRefused) return;
    onConfirm();
    route.close();
  }

  return (
    <section className="absolute inset-x-0 bottom-0 box-content min-h-322 rounded-t-8 bg-white pb-[env(safe-area-inset-bottom)]">
      <header className="flex items-center justify-between gap-8 px-16 pt-20 pb-16">
        <span className="w-48 shrink-0" />
        <h2 className="text-center font-semibold text-18">{title}</h2>
        <RoundButton
          asset="assets/images/check.svg"
          label={texts.text('addTaskScreen.keep')}
          colors={isRefused ? 'bg-main-blue/10 text-readable-blue/40' : undefined}
          onTap={confirm}
        />
      </header>
      <div className="flex items-center justify-center px-16">{children}</div>
    </section>
  );
}

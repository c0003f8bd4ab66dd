import type { ReactNode } from 'react';
import { useLocalizations } from '../domain/use_controller';
import { useRoute } from '../navigation/route_context';
import { FittedText } from './fitted_text';
import { RoundButton } from './round_button';

interface DialogCardProps {
  title: string;
  /** The close button stands on the right instead of the left. */
  closesOnRight?: boolean;
  /** The height, such as "max-h-340 min-h-100". */
  className: string;
  children: ReactNode;
}

/** A white card in the middle of the screen, with a title and a button that closes it without an answer. */
export function DialogCard({ title, closesOnRight, className, children }: DialogCardProps) {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <section
      className={`absolute inset-0 m-auto flex h-fit w-344 flex-col overflow-hidden rounded-8 bg-white ${className}`}
    >
      <header className={`flex items-center gap-8 p-8 ${closesOnRight ? 'flex-row-reverse' : ''}`}>
        <RoundButton
          asset="assets/images/close.svg"
          label={texts.text('core.close')}
          onTap={() => route.close()}
        />
        <h2 className="min-w-0 grow text-center font-bold text-18">
          <FittedText text={title} />
        </h2>
        <span className="w-48 shrink-0" />
      </header>
      {children}
    </section>
  );
}

import type { ReactNode } from 'react';
import { useLocalizations } from '../domain/use_controller';
import { useRoute } from '../navigation/route_context';
import { FittedText } from './fitted_text';
import { RoundButton } from './round_button';

interface CustomAppBarWidgetProps {
  title?: string;
  /** Whom or what the screen is about, under the title. */
  subtitle?: string | null;
  /** Stands in place of the title. */
  titleWidget?: ReactNode;
  /** Usually a back or close button. */
  leading?: ReactNode;
  trailing?: ReactNode;
  /** The fill, as a class. */
  backgroundColor?: string;
}

const emptyCorner = <span className="size-48 shrink-0" />;

/** The bar at the top of a screen. */
export function CustomAppBarWidget(props: CustomAppBarWidgetProps) {
  const { title, subtitle, titleWidget, leading = emptyCorner, trailing = emptyCorner } = props;
  const { backgroundColor = 'bg-white' } = props;
  return (
    <header className={`flex min-h-54 shrink-0 items-center justify-between gap-8 px-16 ${backgroundColor}`}>
      {leading}
      {titleWidget ?? <Heading title={title} subtitle={subtitle} />}
      {trailing}
    </header>
  );
}

function Heading({ title, subtitle }: Pick<CustomAppBarWidgetProps, 'title' | 'subtitle'>) {
  const place = 'min-w-0 grow text-center font-semibold';
  if (!title?.trim() && !subtitle) return <span className={place} />;
  return (
    // Another title is another heading: it is read out where the screen turns to another page.
    <h1 key={title} className={place}>
      {title && <FittedText className="text-20 text-readable-blue" text={title} />}
      {subtitle && <FittedText className="text-14 leading-tight" text={subtitle} />}
    </h1>
  );
}

interface BackButtonAppBarWidgetProps {
  /** Closes the screen or dialog that the button stands in when absent. */
  onTap?: () => void;
  /** The fill and the arrow's colour, as classes such as "bg-white" and "text-dark-blue". */
  backgroundColor?: string;
  iconColor?: string;
}

export function BackButtonAppBarWidget(props: BackButtonAppBarWidgetProps) {
  const { onTap, backgroundColor = 'bg-main-blue/15', iconColor = 'text-readable-blue' } = props;
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <RoundButton
      asset="assets/images/left-arrow.svg"
      label={texts.text('core.back')}
      colors={`${backgroundColor} ${iconColor}`}
      testId="back_button"
      onTap={onTap ?? (() => route.close())}
    />
  );
}

/** Closes the screen or dialog that it stands in, unless it is told what to do. */
export function CloseButtonAppBarWidget({ onTap }: { onTap?: () => void }) {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <RoundButton
      asset="assets/images/close.svg"
      label={texts.text('core.close')}
      onTap={onTap ?? (() => route.close())}
    />
  );
}

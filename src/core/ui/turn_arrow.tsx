import { RoundButton } from './round_button';

interface TurnArrowProps {
  /** There is something to turn to; otherwise the place stays empty. */
  isShown: boolean;
  isForward?: boolean;
  label: string;
  onTap: () => void;
}

/** One of the two arrows that lead through pages. */
export function TurnArrow({ isShown, isForward = false, label, onTap }: TurnArrowProps) {
  return (
    <span className={`size-48 shrink-0 ${isForward ? 'rotate-180' : ''}`}>
      {isShown && <RoundButton asset="assets/images/left-arrow.svg" label={label} onTap={onTap} />}
    </span>
  );
}

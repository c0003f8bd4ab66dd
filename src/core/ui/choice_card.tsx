import { useEffect, useId, useRef, useState } from 'react';
import { useLocalizations } from '../domain/use_controller';
import { useRoute } from '../navigation/route_context';
import { AppImage } from './app_image';
import { DialogCard } from './dialog_card';

interface ChoiceCardProps {
  title: string;
  options: readonly string[];
  /** -1 for none. */
  initialIndex: number;
  /** Receives the chosen position when the person keeps it; the card closes right after. */
  onKeep: (index: number) => void;
  /** Having chosen nothing can be kept too, as -1. */
  allowsNone?: boolean;
  /** The height, such as "max-h-326 min-h-326". */
  className: string;
}

/** A dialog's card with a list of options, of which one can be chosen and kept. */
export function ChoiceCard(props: ChoiceCardProps) {
  const { title, options, initialIndex, onKeep, allowsNone = false, className } = props;
  const texts = useLocalizations();
  const route = useRoute();
  const [chosen, setChosen] = useState(initialIndex);

  function keep() {
    onKeep(chosen);
    route.close();
  }

  return (
    <DialogCard title={title} className={className}>
      <OptionList title={title} options={options} chosen={chosen} onChoose={setChosen} />
      <button
        type="button"
        className="flex min-h-48 w-full shrink-0 items-center justify-center gap-4 border-dark-blue/15 border-t font-semibold text-readable-blue disabled:text-dark-blue/50"
        disabled={chosen === -1 && !allowsNone}
        onClick={keep}
      >
        <AppImage asset="assets/images/check.svg" className="size-20" />
        {texts.text('addTaskScreen.keep')}
      </button>
    </DialogCard>
  );
}

interface OptionListProps {
  /** For those who can't see what stands above it. */
  title: string;
  options: readonly string[];
  /** -1 for none. */
  chosen: number;
  onChoose: (index: number) => void;
}

/** Options of which one can be chosen; it scrolls in the room that it is given. */
export function OptionList({ title, options, chosen, onChoose }: OptionListProps) {
  const name = useId();
  const list = useRef<HTMLDivElement>(null);

  useEffect(() => {
    const option = list.current!.children[chosen] as HTMLElement | undefined;
    if (option) scrollToMiddle(list.current!, option);
  }, [chosen]);

  return (
    <div ref={list} className="relative min-h-0 grow overflow-y-auto" role="radiogroup" aria-label={title}>
      {options.map((option, index) => (
        <label
          // biome-ignore lint/suspicious/noArrayIndexKey: two may have the same name, and none moves.
          key={index}
          className="relative flex min-h-48 cursor-pointer items-center justify-between px-22 font-semibold has-checked:text-readable-blue has-focus-visible:bg-main-blue/10"
        >
          <input
            type="radio"
            className="sr-only"
            name={name}
            checked={index === chosen}
            onChange={() => onChoose(index)}
          />
          {option}
          {index === chosen && <AppImage asset="assets/images/check.svg" className="size-20" />}
        </label>
      ))}
    </div>
  );
}

const scrollToMiddle = (list: HTMLElement, option: HTMLElement) =>
  list.scrollTo({
    top: option.offsetTop - (list.clientHeight - option.clientHeight) / 2,
    behavior: 'smooth',
  });

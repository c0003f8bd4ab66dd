import { useEffect, useId, useRef, useState } from 'react';
import { useLocalizations } from '../domain/use_controller';
import { useRoute } from '../navigation/route_context';
import { AppImage } from './app_image';
import { RoundButton } from './round_button';

interface ChoiceCardProps {
  title: string;
  options: readonly string[];
  /** -1 for none. */
  initialIndex: number;
  /** Receives the chosen position when the person keeps it; the card closes right after. */
  onKeep: (index: number) => void;
  /** Having chosen nothing can be kept too, as -1. */
  allowsNone?: boolean;
  /** Width and height, such as "h-326 w-344". */
  className: string;
}

/** A dialog's card with a list of options, of which one can be chosen and kept. */
export function ChoiceCard(props: ChoiceCardProps) {
  const { title, options, initialIndex, onKeep, allowsNone = false, className } = props;
  const texts = useLocalizations();
  const route = useRoute();
  const name = useId();
  const [chosen, setChosen] = useState(initialIndex);
  const list = useRef<HTMLFieldSetElement>(null);

  useEffect(() => {
    const option = list.current!.children[chosen] as HTMLElement | undefined;
    if (option) scrollToMiddle(list.current!, option);
  }, [chosen]);

  function keep() {
    onKeep(chosen);
    route.close();
  }

  return (
    <section
      className={`absolute inset-0 m-auto flex max-h-full flex-col items-center rounded-8 bg-white ${className}`}
    >
      <header className="flex w-full items-center gap-8 p-8">
        <RoundButton
          asset="assets/images/close.svg"
          label={texts.text('core.close')}
          onTap={() => route.close()}
        />
        <h2 className="grow text-center font-bold text-18">{title}</h2>
        <span className="w-48" />
      </header>
      <fieldset ref={list} className="min-h-0 w-full grow overflow-y-auto" aria-label={title}>
        {options.map((option, index) => (
          <label
            key={option}
            className="flex h-48 cursor-pointer items-center justify-between px-22 font-semibold has-checked:text-readable-blue has-focus-visible:bg-main-blue/10"
          >
            <input
              type="radio"
              className="sr-only"
              name={name}
              checked={index === chosen}
              onChange={() => setChosen(index)}
            />
            {option}
            {index === chosen && <AppImage asset="assets/images/check.svg" className="size-20" />}
          </label>
        ))}
      </fieldset>
      <button
        type="button"
        className="flex h-48 w-full shrink-0 items-center justify-center gap-4 border-dark-blue/15 border-t font-semibold text-readable-blue disabled:text-dark-blue/50"
        disabled={chosen === -1 && !allowsNone}
        onClick={keep}
      >
        <AppImage asset="assets/images/check.svg" className="size-20" />
        {texts.text('addTaskScreen.keep')}
      </button>
    </section>
  );
}

const scrollToMiddle = (list: HTMLElement, option: HTMLElement) =>
  list.scrollTo({
    top: option.offsetTop - list.offsetTop - (list.clientHeight - option.clientHeight) / 2,
    behavior: 'smooth',
  });

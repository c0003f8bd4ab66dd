import { useState } from 'react';
import { useLocalizations } from '../domain/use_controller';
import { useRoute } from '../navigation/route_context';
import { AppImage } from './app_image';
import { DialogCard } from './dialog_card';

interface ChooseBooleanValueDialogWidgetProps {
  /** Receives the chosen value; the dialog closes right after. */
  onSelected: (value: boolean) => void;
  initialValue: boolean;
  title: string;
  /** Names the values true and false. */
  labels: readonly [string, string];
}

/** Asks for one of two answers. A second tap takes a choice back. */
export function ChooseBooleanValueDialogWidget(props: ChooseBooleanValueDialogWidgetProps) {
  const { onSelected, initialValue, title, labels } = props;
  const texts = useLocalizations();
  const route = useRoute();
  const [chosen, setChosen] = useState<boolean | null>(initialValue);

  function select() {
    if (chosen === null) return;
    onSelected(chosen);
    route.close();
  }

  return (
    <DialogCard title={title} className="min-h-240">
      <div className="flex min-h-110 flex-col justify-center">
        {[true, false].map((value) => (
          <Option
            key={String(value)}
            label={labels[value ? 0 : 1]}
            isChosen={value === chosen}
            onTap={() => setChosen(value === chosen ? null : value)}
          />
        ))}
      </div>
      <div className="mt-auto flex justify-center border-dark-blue/15 border-t py-8">
        <button
          type="button"
          className="flex min-h-48 w-152 items-center justify-center gap-8 font-semibold text-16 text-readable-blue disabled:text-dark-blue/50"
          disabled={chosen === null}
          onClick={select}
        >
          <AppImage asset="assets/images/check.svg" className="size-24" />
          {texts.text('fullHistoryScreen.select')}
        </button>
      </div>
    </DialogCard>
  );
}

const Option = ({ label, isChosen, onTap }: { label: string; isChosen: boolean; onTap: () => void }) => (
  <button
    type="button"
    className="flex min-h-48 items-center gap-12 px-20 text-left text-16"
    aria-pressed={isChosen}
    onClick={onTap}
  >
    <span
      className={`grid size-24 shrink-0 place-items-center rounded-24 border-2 border-readable-blue text-white ${isChosen ? 'bg-readable-blue' : ''}`}
    >
      {isChosen && <AppImage asset="assets/images/check.svg" className="size-18" />}
    </span>
    {label}
  </button>
);

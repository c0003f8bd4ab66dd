import { useState } from 'react';
import { useRoute } from '../navigation/route_context';
import { AppImage } from './app_image';
import { CheckLabelWidget } from './checkbox.widget';
import { DialogCard } from './dialog_card';

interface MultipleChoiceCardProps<Value extends string | number> {
  title: string;
  options: readonly { value: Value; label: string }[];
  initialValues: readonly Value[];
  /** What the button says that keeps the choice. */
  keepText: string;
  /** Receives what is ticked, in the order of ticking; the card closes right after. */
  onKeep: (values: readonly Value[]) => void;
}

/** A dialog's card with a list of options, of which any can be ticked and kept. */
export function MultipleChoiceCard<Value extends string | number>(props: MultipleChoiceCardProps<Value>) {
  const { title, options, initialValues, keepText, onKeep } = props;
  const route = useRoute();
  const [ticked, setTicked] = useState(initialValues);

  const toggle = (value: Value) =>
    setTicked(ticked.includes(value) ? ticked.filter((each) => each !== value) : [...ticked, value]);

  function keep() {
    onKeep(ticked);
    route.close();
  }

  return (
    <DialogCard title={title} className="max-h-420">
      <div className="min-h-0 grow overflow-y-auto px-20 py-8">
        {options.map(({ value, label }) => (
          <CheckLabelWidget
            key={value}
            label={label}
            selected={ticked.includes(value)}
            onTap={() => toggle(value)}
          />
        ))}
      </div>
      <button
        type="button"
        className="flex min-h-56 shrink-0 items-center justify-center gap-4 border-main-blue/30 border-t font-semibold text-readable-blue"
        onClick={keep}
      >
        <AppImage asset="assets/images/check.svg" className="size-20" />
        {keepText}
      </button>
    </DialogCard>
  );
}

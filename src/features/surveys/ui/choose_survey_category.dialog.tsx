import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { AppImage } from '@/core/ui/app_image';
import { CheckLabelWidget } from '@/core/ui/checkbox.widget';
import { DialogCard } from '@/core/ui/dialog_card';

interface ChooseSurveyCategoryDialogProps {
  /** Receives the ticked categories when the person keeps them. */
  onSelected: (categories: readonly string[]) => void;
  selectedCategories: readonly string[];
  possibleCategories: readonly string[];
}

/** Asks which categories a list shows. */
export function ChooseSurveyCategoryDialog(props: ChooseSurveyCategoryDialogProps) {
  const { onSelected, selectedCategories, possibleCategories } = props;
  const texts = useLocalizations();
  const route = useRoute();
  const [ticked, setTicked] = useState(selectedCategories);

  const toggle = (category: string) =>
    setTicked(ticked.includes(category) ? ticked.filter((each) => each !== category) : [...ticked, category]);

  function select() {
    onSelected(ticked);
    route.close();
  }

  return (
    <DialogCard title={texts.text('assignSurveyScreen.category')} className="max-h-420">
      <div className="min-h-0 grow overflow-y-auto px-20 py-8">
        {possibleCategories.map((category) => (
          <CheckLabelWidget
            key={category}
            label={category}
            selected={ticked.includes(category)}
            onTap={() => toggle(category)}
          />
        ))}
      </div>
      <button
        type="button"
        className="flex h-56 shrink-0 items-center justify-center gap-4 border-main-blue/30 border-t font-semibold text-readable-blue"
        onClick={select}
      >
        <AppImage asset="assets/images/check.svg" className="size-20" />
        {texts.text('assignSurveyScreen.select')}
      </button>
    </DialogCard>
  );
}

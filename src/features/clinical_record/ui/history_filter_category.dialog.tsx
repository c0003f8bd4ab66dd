import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { AppImage } from '@/core/ui/app_image';
import { DialogCard } from '@/core/ui/dialog_card';
import { NoteCategory } from '@/models/note_category';

interface HistoryFilterCategoryDialogWidgetProps {
  /** Receives null for notes about everything; the dialog closes right after. */
  onSelected: (category: NoteCategory | null) => void;
  initialCategory: NoteCategory | null;
}

const labels = {
  [NoteCategory.other]: 'noteHistoryScreen.other',
  [NoteCategory.health]: 'noteHistoryScreen.health',
  [NoteCategory.social]: 'noteHistoryScreen.social',
  [NoteCategory.report]: 'noteHistoryScreen.report',
} as const;

/** Asks what the notes are to be about. A second tap takes a choice back. */
export function HistoryFilterCategoryDialogWidget(props: HistoryFilterCategoryDialogWidgetProps) {
  const { onSelected, initialCategory } = props;
  const texts = useLocalizations();
  const route = useRoute();
  const [chosen, setChosen] = useState(initialCategory);

  function select() {
    onSelected(chosen);
    route.close();
  }

  return (
    <DialogCard title={texts.text('noteHistoryScreen.category')} className="min-h-240">
      {Object.values(NoteCategory).map((category) => (
        <button
          key={category}
          type="button"
          className="flex min-h-48 items-center gap-12 px-20 text-left text-16"
          aria-pressed={category === chosen}
          onClick={() => setChosen(category === chosen ? null : category)}
        >
          <span
            className={`grid size-24 shrink-0 place-items-center rounded-24 border-2 border-readable-blue text-white ${category === chosen ? 'bg-readable-blue' : ''}`}
          >
            {category === chosen && <AppImage asset="assets/images/check.svg" className="size-18" />}
          </span>
          {texts.text(labels[category])}
        </button>
      ))}
      <div className="mt-12 flex justify-center border-dark-blue/15 border-t py-8">
        <button
          type="button"
          className="flex h-48 w-152 items-center justify-center gap-8 font-semibold text-16 text-readable-blue"
          onClick={select}
        >
          <AppImage asset="assets/images/check.svg" className="size-24" />
          {texts.text('fullHistoryScreen.select')}
        </button>
      </div>
    </DialogCard>
  );
}

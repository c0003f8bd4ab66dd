import type { ReactNode } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppImage } from '@/core/ui/app_image';
import { ChoiceCard } from '@/core/ui/choice_card';
import { ChooseBooleanValueDialogWidget } from '@/core/ui/choose_boolean_value.dialog';
import { NoteCategory } from '@/models/note_category';
import type { HistoryNoteController } from '../domain/history_note.controller';

const categories = [
  [null, 'noteHistoryScreen.all'],
  [NoteCategory.other, 'noteHistoryScreen.other'],
  [NoteCategory.health, 'noteHistoryScreen.health'],
  [NoteCategory.social, 'noteHistoryScreen.social'],
  [NoteCategory.report, 'noteHistoryScreen.report'],
] as const;

/** What narrows the list of notes. */
export function HistoryRowFiltersWidget({ controller }: { controller: HistoryNoteController }) {
  const texts = useLocalizations();
  const { selectedCategory, showPrivate, showHighlight } = controller;
  const open = (dialog: ReactNode) => () => void rootNavigator.showDialog(() => dialog);
  return (
    <div className="flex shrink-0 gap-8 overflow-x-auto border-main-blue/15 border-b-6 px-20 py-12">
      <HistoryFilterWidget
        label={texts.text('noteHistoryScreen.category')}
        isActive={selectedCategory !== null}
        onTap={open(
          <ChoiceCard
            title={texts.text('noteHistoryScreen.category')}
            options={categories.map(([, label]) => texts.text(label))}
            initialIndex={categories.findIndex(([category]) => category === selectedCategory)}
            onKeep={(index) => controller.setSelectedCategory(categories[index]![0])}
            className="max-h-420"
          />,
        )}
      />
      <HistoryFilterWidget
        label={texts.text('noteHistoryScreen.type')}
        isActive={showPrivate !== null}
        onTap={open(
          <ChooseBooleanValueDialogWidget
            title={texts.text('noteHistoryScreen.type')}
            labels={[texts.text('noteHistoryScreen.private'), texts.text('noteHistoryScreen.public')]}
            initialValue={showPrivate ?? true}
            onSelected={(value) => controller.setShowPrivate(value)}
          />,
        )}
      />
      <HistoryFilterWidget
        label={texts.text('noteHistoryScreen.highlight')}
        isActive={showHighlight !== null}
        onTap={open(
          <ChooseBooleanValueDialogWidget
            title={texts.text('noteHistoryScreen.highlight')}
            labels={[texts.text('noteHistoryScreen.yes'), texts.text('noteHistoryScreen.no')]}
            initialValue={showHighlight ?? true}
            onSelected={(value) => controller.setShowHighlight(value)}
          />,
        )}
      />
    </div>
  );
}

interface HistoryFilterWidgetProps {
  label: string;
  isActive: boolean;
  onTap: () => void;
}

const HistoryFilterWidget = ({ label, isActive, onTap }: HistoryFilterWidgetProps) => (
  <button
    type="button"
    className={`flex min-h-48 shrink-0 items-center gap-8 rounded-20 px-16 font-semibold ${isActive ? 'bg-dark-blue text-white' : 'bg-dark-blue/15'}`}
    aria-pressed={isActive}
    onClick={onTap}
  >
    <AppImage asset="assets/images/filter.svg" className="size-20" />
    {label}
  </button>
);

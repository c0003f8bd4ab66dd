import type { ReactNode } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { CustomSearchBar } from '@/core/ui/custom_searchbar';

interface ChooseEntryScreenProps {
  title: string;
  searchTerm: string;
  onSearch: (term: string) => void;
  /** Only while something is chosen. */
  onConfirm: (() => void) | null;
  children: ReactNode;
}

/** A long list with a search field, from which one entry is chosen. */
export function ChooseEntryScreen(props: ChooseEntryScreenProps) {
  const { title, searchTerm, onSearch, onConfirm, children } = props;
  const texts = useLocalizations();
  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget title={title} leading={<BackButtonAppBarWidget />} />
      <div className="shrink-0 px-20 py-12">
        <CustomSearchBar
          hint={texts.text('chooseAllergyScreen.search')}
          visible
          initialText={searchTerm}
          onChanged={onSearch}
        />
      </div>
      <div className="min-h-0 grow overflow-y-auto bg-main-blue/10">{children}</div>
      {onConfirm && (
        <footer className="shrink-0 px-48 pt-12 pb-safe-12">
          <AppButtonWidget text={texts.text('chooseAllergyScreen.registerOption')} onTap={onConfirm} />
        </footer>
      )}
    </main>
  );
}

interface ReactionAllergyCardWidgetProps {
  text: string;
  isSelected: boolean;
  onTap: () => void;
}

export const ReactionAllergyCardWidget = ({ text, isSelected, onTap }: ReactionAllergyCardWidgetProps) => (
  <button
    type="button"
    className={`flex min-h-56 w-full items-center border-main-blue/15 border-b px-20 py-8 text-left font-semibold ${isSelected ? 'bg-readable-blue text-white' : 'bg-white'}`}
    aria-pressed={isSelected}
    onClick={onTap}
  >
    {text}
  </button>
);

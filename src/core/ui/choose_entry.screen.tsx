import type { ReactNode } from 'react';
import { useLocalizations } from '../domain/use_controller';
import { AppButtonWidget } from './app_button.widget';
import { BackButtonAppBarWidget, CustomAppBarWidget } from './custom_app_bar.widget';
import { CustomSearchBar } from './custom_searchbar';

interface ChooseEntryScreenProps {
  title: string;
  searchTerm: string;
  onSearch: (term: string) => void;
  /** Only while something is chosen. Without it, a tap on an entry chooses it at once. */
  onConfirm?: (() => void) | null;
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

import type { ReactNode } from 'react';
import { Virtualizer } from 'virtua';
import { useLocalizations } from '@/core/domain/use_controller';
import { CustomSearchBar } from '@/core/ui/custom_searchbar';
import type { ImageAsset } from '@/resources/image_assets';
import { FilterCategoriesWidget } from './filter_categories.widget';

interface CatalogueProps {
  searchHint: string;
  searchTerm: string;
  onSearch: (term: string) => void;
  themes: {
    /** What they are called: categories, groups. */
    label: string;
    icon?: ImageAsset;
    selected: readonly string[];
    /** Asks for others. */
    choose: () => void;
    clear: () => void;
  };
  /** What was found, as rows with keys. */
  items: readonly ReactNode[];
  emptyText: string;
}

/** What a carer can give to patients, to search by title and theme. */
export function Catalogue({ searchHint, searchTerm, onSearch, themes, items, emptyText }: CatalogueProps) {
  const texts = useLocalizations();
  const count = themes.selected.length;
  function clear() {
    themes.clear();
    onSearch('');
  }
  return (
    <>
      <div className="shrink-0 border-main-blue/15 border-b-4 px-20 pt-8 pb-4">
        <CustomSearchBar hint={searchHint} visible initialText={searchTerm} onChanged={onSearch} />
        <FilterCategoriesWidget
          icon={themes.icon}
          onTapCategory={themes.choose}
          isFiltered={count > 0}
          label={themes.label + (count > 0 ? ` (${count})` : '')}
          onTapClear={clear}
          canClear={count > 0 || searchTerm !== ''}
          clearLabel={texts.text('patientsTab.clear')}
        />
      </div>
      <FoundList items={items} emptyText={emptyText} />
    </>
  );
}

interface FoundListProps {
  /** Rows with keys. */
  items: readonly ReactNode[];
  emptyText: string;
}

/** What a search has found. */
export const FoundList = ({ items, emptyText }: FoundListProps) =>
  items.length > 0 ? (
    <div className="min-h-0 grow overflow-y-auto">
      <Virtualizer>{items}</Virtualizer>
    </div>
  ) : (
    <p className="m-auto px-20 text-center" role="status">
      {emptyText}
    </p>
  );

import type { ReactNode } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { CustomSearchBar } from '@/core/ui/custom_searchbar';
import type { AvailableSurveyModel } from '../data/available_survey.model';
import { ChooseSurveyCategoryDialog } from './choose_survey_category.dialog';
import { FilterCategoriesWidget } from './filter_categories.widget';

interface CatalogueProps {
  /** Whoever holds the catalogue, and filters it. */
  controller: {
    readonly filteredSurveys: readonly AvailableSurveyModel[];
    readonly selectedCategories: readonly string[];
    readonly possibleCategories: readonly string[];
    setSurveySearchTerm(term: string): void;
    setSelectedCategories(categories: readonly string[]): void;
  };
  searchTerm: string;
  item: (survey: AvailableSurveyModel) => ReactNode;
}

/** The questionnaires, to search by title and category. */
export function Catalogue({ controller, searchTerm, item }: CatalogueProps) {
  const texts = useLocalizations();
  const { filteredSurveys, selectedCategories, possibleCategories } = controller;
  const count = selectedCategories.length;

  const chooseCategories = () =>
    void rootNavigator.showDialog(() => (
      <ChooseSurveyCategoryDialog
        onSelected={(categories) => controller.setSelectedCategories(categories)}
        selectedCategories={selectedCategories}
        possibleCategories={possibleCategories}
      />
    ));

  function clear() {
    controller.setSelectedCategories([]);
    controller.setSurveySearchTerm('');
  }

  return (
    <>
      <div className="shrink-0 border-main-blue/15 border-b-4 px-20 pt-8 pb-4">
        <CustomSearchBar
          hint={texts.text('assignSurveyScreen.search')}
          visible
          initialText={searchTerm}
          onChanged={(term) => controller.setSurveySearchTerm(term)}
        />
        <FilterCategoriesWidget
          onTapCategory={chooseCategories}
          isFiltered={count > 0}
          label={texts.text('assignSurveyScreen.category') + (count > 0 ? ` (${count})` : '')}
          onTapClear={clear}
          canClear={count > 0 || searchTerm !== ''}
          clearLabel={texts.text('patientsTab.clear')}
        />
      </div>
      <FoundList items={filteredSurveys.map(item)} emptyText={texts.text('assignSurveyScreen.noSurveys')} />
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
    <div className="min-h-0 grow overflow-y-auto">{items}</div>
  ) : (
    <p className="m-auto px-20 text-center" role="status">
      {emptyText}
    </p>
  );

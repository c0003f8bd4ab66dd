import type { ReactNode } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { Catalogue } from '@/features/sharing/ui/catalogue';
import type { AvailableSurveyModel } from '../data/available_survey.model';
import { ChooseSurveyCategoryDialog } from './choose_survey_category.dialog';

interface SurveyCatalogueProps {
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
export function SurveyCatalogue({ controller, searchTerm, item }: SurveyCatalogueProps) {
  const texts = useLocalizations();
  const { filteredSurveys, selectedCategories, possibleCategories } = controller;
  const chooseCategories = () =>
    void rootNavigator.showDialog(() => (
      <ChooseSurveyCategoryDialog
        onSelected={(categories) => controller.setSelectedCategories(categories)}
        selectedCategories={selectedCategories}
        possibleCategories={possibleCategories}
      />
    ));
  return (
    <Catalogue
      searchHint={texts.text('assignSurveyScreen.search')}
      searchTerm={searchTerm}
      onSearch={(term) => controller.setSurveySearchTerm(term)}
      themes={{
        label: texts.text('assignSurveyScreen.category'),
        selected: selectedCategories,
        choose: chooseCategories,
        clear: () => controller.setSelectedCategories([]),
      }}
      items={filteredSurveys.map(item)}
      emptyText={texts.text('assignSurveyScreen.noSurveys')}
    />
  );
}

import { CatalogueItem, type CatalogueItemBehaviour } from '@/features/sharing/ui/catalogue_item';
import type { AvailableSurveyModel } from '../data/available_survey.model';

interface ItemSurveyWidgetProps extends CatalogueItemBehaviour {
  survey: AvailableSurveyModel;
}

/** A questionnaire as one row of the catalogue. */
export const ItemSurveyWidget = ({ survey, ...behaviour }: ItemSurveyWidgetProps) => (
  <CatalogueItem
    icon="assets/images/questionnaire.svg"
    title={survey.title}
    theme={survey.category}
    {...behaviour}
  />
);

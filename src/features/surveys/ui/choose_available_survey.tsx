import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import type { AssignSurveyController } from '../domain/assign_survey.controller';
import { ItemSurveyWidget } from './item_survey.widget';
import { SurveyCatalogue } from './survey_catalogue';

/** The step in which surveys are chosen for a patient. */
export function ChooseAvailableSurvey({ controller }: { controller: AssignSurveyController }) {
  if (controller.isLoadingSurveys) return <LoadingIndicator />;
  if (controller.hasSurveysError) {
    return (
      <div className="grow">
        <LoadingFailure onRetry={() => void controller.getAvailableSurveys().catch(Utils.logFailure)} />
      </div>
    );
  }
  return (
    <SurveyCatalogue
      controller={controller}
      searchTerm={controller.surveySearchTerm}
      item={(survey) => (
        <ItemSurveyWidget
          key={survey.id}
          survey={survey}
          isSelectable
          isSelected={controller.isSurveySelected(survey)}
          onTap={() => controller.toggleSelectedSurvey(survey)}
        />
      )}
    />
  );
}

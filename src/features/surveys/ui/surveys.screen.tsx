import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import { CaretakerSurveysController } from '../domain/caretaker_surveys.controller';
import { ItemSurveyWidget } from './item_survey.widget';
import { SurveyCatalogue } from './survey_catalogue';

export const page = (): Page => ({
  Screen: SurveysScreen,
  controller: new CaretakerSurveysController(),
});

/** A carer's catalogue of questionnaires. */
function SurveysScreen() {
  const texts = useLocalizations();
  return (
    <main className="flex h-full flex-col">
      <CustomAppBarWidget title={texts.text('surveyScreen.title')} leading={<BackButtonAppBarWidget />} />
      <CatalogueOrState />
    </main>
  );
}

function CatalogueOrState() {
  const controller = useRouteController(CaretakerSurveysController);
  if (controller.hasError)
    return <LoadingFailure onRetry={() => void controller.getData().catch(Utils.logFailure)} />;
  if (controller.isLoading) return <LoadingIndicator />;
  return (
    <SurveyCatalogue
      controller={controller}
      searchTerm={controller.searchTerm}
      item={(survey) => (
        <ItemSurveyWidget
          key={survey.id}
          survey={survey}
          onTap={() => rootNavigator.pushNamed('/survey_details_screen', { selectedSurveyKey: survey })}
        />
      )}
    />
  );
}

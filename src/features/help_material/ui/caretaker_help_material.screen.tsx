import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import { CaretakerHelpMaterialController } from '../domain/caretaker_help_material.controller';
import { HelpVideoCatalogue } from './help_video_catalogue';

export const page = (): Page => ({
  Screen: CaretakerHelpMaterialScreen,
  controller: new CaretakerHelpMaterialController(),
});

/** A carer's catalogue of help videos. */
function CaretakerHelpMaterialScreen() {
  const texts = useLocalizations();
  return (
    <main className="flex h-full flex-col">
      <CustomAppBarWidget
        title={texts.text('helpMaterialScreen.title')}
        leading={<BackButtonAppBarWidget />}
      />
      <CatalogueOrState />
    </main>
  );
}

function CatalogueOrState() {
  const controller = useRouteController(CaretakerHelpMaterialController);
  if (controller.isLoading) return <LoadingIndicator />;
  if (controller.hasError) {
    return <LoadingFailure onRetry={() => void controller.getData().catch(Utils.logFailure)} />;
  }
  return (
    <HelpVideoCatalogue
      controller={controller}
      searchTerm={controller.searchTerm}
      behaviourOf={(video) => ({
        onTap: () =>
          void rootNavigator.pushNamed('/caretaker_help_video_details_screen', {
            selectedHelpVideoKey: video,
          }),
      })}
    />
  );
}

import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { AssignButton } from '@/core/ui/assign_button';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { SharedListAvatarWidget } from '@/features/sharing/ui/shared_list_avatar.widget';
import * as Utils from '@/utils/utils';
import type { AvailableHelpVideo } from '../data/available_help_video.model';
import { CaretakerHelpVideoDetailsController } from '../domain/caretaker_help_video_details.controller';
import { HelpVideoThumbnail } from './help_video_thumbnail';
import { useFreeOrientation } from './use_free_orientation';

export const page = ({ selectedHelpVideoKey }: { selectedHelpVideoKey: AvailableHelpVideo }): Page => ({
  Screen: CaretakerHelpVideoDetailsScreen,
  controller: new CaretakerHelpVideoDetailsController(selectedHelpVideoKey),
});

/** A video of the catalogue, and who has it. */
function CaretakerHelpVideoDetailsScreen() {
  const controller = useRouteController(CaretakerHelpVideoDetailsController);
  const texts = useLocalizations();
  useFreeOrientation();
  const { viewState, selectedHelpVideo } = controller;
  const assign = () =>
    void rootNavigator.pushNamed('/assign_help_video_screen', { selectedHelpVideoKey: selectedHelpVideo });
  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget
        leading={<BackButtonAppBarWidget />}
        trailing={
          <AssignButton
            label={texts.text('assignHelpVideoScreen.title')}
            height={48}
            width={48}
            onTap={assign}
          />
        }
      />
      {viewState === ViewState.busy && <LoadingIndicator />}
      {viewState === ViewState.error && (
        <LoadingFailure onRetry={() => void controller.getData().catch(Utils.logFailure)} />
      )}
      {viewState === ViewState.idle && <Details controller={controller} />}
    </main>
  );
}

function Details({ controller }: { controller: CaretakerHelpVideoDetailsController }) {
  const texts = useLocalizations();
  const { selectedHelpVideo, assignedPatients } = controller;
  return (
    <article className="m-auto grid w-full max-w-360 justify-items-center gap-16 px-20 pb-20">
      <HelpVideoThumbnail video={selectedHelpVideo} />
      <SharedListAvatarWidget
        label={texts.text('surveyScreen.shared').toLowerCase()}
        imageUrls={assignedPatients!.map(({ imgUrl }) => imgUrl)}
        showsThirdFace
        onTap={() =>
          void rootNavigator.pushNamed('/shared_patients_screen', { selectedHelpVideoKey: selectedHelpVideo })
        }
      />
      <h1 className="text-balance text-center font-semibold text-16">{selectedHelpVideo.title}</h1>
    </article>
  );
}

import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { getIfMade } from '@/core/injection/get_it';
import { useRoute, useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { BottomBar } from '@/core/ui/bottom_bar';
import { CloseButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { MessageType } from '@/core/ui/message_type';
import { useOutcomeMessage } from '@/core/ui/use_outcome_message';
import { ChooseAssignedPatients } from '@/features/sharing/ui/choose_assigned_patients';
import * as Utils from '@/utils/utils';
import type { AvailableHelpVideo } from '../data/available_help_video.model';
import { AssignHelpVideoController } from '../domain/assign_help_video.controller';
import { HelpMaterialController } from '../domain/help_material.controller';
import { HelpVideoCatalogue } from './help_video_catalogue';

export const page = ({ selectedHelpVideoKey }: { selectedHelpVideoKey?: AvailableHelpVideo } = {}): Page => ({
  Screen: AssignHelpVideoScreen,
  controller: new AssignHelpVideoController({ initialSelectedHelpVideo: selectedHelpVideoKey }),
});

/** Gives help videos to patients. */
function AssignHelpVideoScreen() {
  const controller = useRouteController(AssignHelpVideoController);
  const texts = useLocalizations();
  const share = useSharing(controller);
  const isSharing = controller.viewState === ViewState.busy;
  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget
        title={texts.text('assignHelpVideoScreen.title')}
        subtitle={controller.patient?.name}
        leading={<CloseButtonAppBarWidget />}
      />
      <div className="contents" inert={isSharing}>
        {controller.initialSelectedHelpVideo ? (
          <ChooseAssignedPatients controller={controller} screen="assignHelpVideoScreen" />
        ) : (
          <ChooseHelpVideoPage controller={controller} />
        )}
      </div>
      <BottomBar>
        <AppButtonWidget
          text={texts.text('assignHelpVideoScreen.share')}
          enabled={controller.canAssignHelpVideos}
          isLoading={isSharing}
          onTap={() => void share().catch(Utils.logFailure)}
        />
      </BottomBar>
    </main>
  );
}

function ChooseHelpVideoPage({ controller }: { controller: AssignHelpVideoController }) {
  if (controller.isLoadingHelpVideos) return <LoadingIndicator />;
  if (controller.hasHelpVideosError) {
    return (
      <div className="grow">
        <LoadingFailure onRetry={() => void controller.getAvailableHelpVideos().catch(Utils.logFailure)} />
      </div>
    );
  }
  return (
    <HelpVideoCatalogue
      controller={controller}
      searchTerm={controller.helpVideoSearchTerm}
      behaviourOf={(video) => ({
        isSelectable: true,
        isSelected: controller.isHelpVideoSelected(video),
        onTap: () => controller.toggleSelectedHelpVideo(video),
      })}
    />
  );
}

/** A carer who has closed the screen meanwhile is told the outcome all the same. */
function useSharing(controller: AssignHelpVideoController) {
  const texts = useLocalizations();
  const route = useRoute();
  const tellOutcome = useOutcomeMessage();
  const tell = (key: 'errorAssigningVideos' | 'successAssigningVideo', type: MessageType) =>
    tellOutcome(texts.text(`assignHelpVideoScreen.${key}`), type, controller.receiverNames);
  return async () => {
    if (!(await controller.assignHelpVideo())) return tell('errorAssigningVideos', MessageType.error);
    getIfMade(HelpMaterialController)?.getHelpVideos().catch(Utils.logFailure);
    await tell('successAssigningVideo', MessageType.success);
    route.close();
  };
}

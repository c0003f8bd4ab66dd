import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppImage } from '@/core/ui/app_image';
import { CustomSearchBar } from '@/core/ui/custom_searchbar';
import { LoadingErrorMessage } from '@/core/ui/loading_error_message';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { PullToRefresh } from '@/core/ui/pull_to_refresh';
import * as Utils from '@/utils/utils';
import { HelpMaterialController } from '../domain/help_material.controller';

/** The help videos of the person in view. */
export function HelpMaterialList() {
  const controller = useController(getIt(HelpMaterialController));
  const { viewState } = controller;
  const load = () => void controller.getHelpVideos().catch(Utils.logFailure);
  if (viewState === ViewState.busy) return <LoadingIndicator />;
  if (viewState === ViewState.error) return <LoadingFailure onRetry={load} />;
  return (
    <div className="flex h-full flex-col">
      {controller.shouldShowSearchBar && <HelpMaterialSearchBar controller={controller} />}
      <div className="min-h-0 grow">
        <PullToRefresh onRefresh={load}>
          <Videos controller={controller} />
        </PullToRefresh>
      </div>
    </div>
  );
}

function HelpMaterialSearchBar({ controller }: { controller: HelpMaterialController }) {
  const texts = useLocalizations();
  return (
    <div className="shrink-0 px-20 py-12">
      <CustomSearchBar
        hint={texts.text('assignHelpVideoScreen.search')}
        visible
        initialText={controller.searchTerm}
        onChanged={(term) => controller.setSearchTerm(term)}
      />
    </div>
  );
}

function Videos({ controller }: { controller: HelpMaterialController }) {
  const texts = useLocalizations();
  const videos = controller.filteredHelpVideos ?? [];
  if (videos.length === 0) {
    const reason = controller.searchTerm ? 'noVideosMessage' : 'empty';
    return <LoadingErrorMessage message={texts.text(`helpMaterialScreen.${reason}`)} topPadding={48} />;
  }
  function open(index: number) {
    controller.setSelectedVideoIndex(index);
    void rootNavigator.pushNamed('/help_video_details_screen');
  }
  return (
    <ul>
      {videos.map(({ idVideo, title }, index) => (
        <li key={idVideo ?? `${index}`} className="border-black/12 border-b">
          <HelpMaterialListItem title={title ?? ''} onTap={() => open(index)} />
        </li>
      ))}
    </ul>
  );
}

const HelpMaterialListItem = ({ title, onTap }: { title: string; onTap: () => void }) => (
  <button
    type="button"
    className="flex min-h-64 w-full items-center gap-12 px-20 py-12 text-left leading-tight"
    onClick={onTap}
  >
    <AppImage asset="assets/images/video.svg" className="size-32 text-main-blue" />
    <span className="min-w-0 grow font-semibold text-16">{title}</span>
    <AppImage asset="assets/images/right-arrow.svg" className="size-24 text-readable-blue" />
  </button>
);

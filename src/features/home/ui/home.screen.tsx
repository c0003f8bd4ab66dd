import { DrawingGuard } from '@/core/navigation/drawing_guard';
import { rootNavigator } from '@/core/navigation/navigator';
import { refuseBack, useBackGuard, useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { endActivityWithPatient } from '@/features/activities/domain/activity_in_progress';
import { showReleaseNotes } from '@/features/app_update/ui/release_notes.dialog';
import { offerPassiveMode } from '@/features/passive_mode/ui/resume_passive_mode';
import { tellUnrecorded } from '@/features/tasks/ui/tell_unrecorded';
import { together } from '@/utils/event_stream';
import * as Utils from '@/utils/utils';
import { HomeScreenController } from '../domain/home_screen.controller';
import { AppBarHomeWidget } from './app_bar_home.widget';
import { EndDrawer } from './end_drawer';
import { HomeDrawer } from './home_drawer';
import { tabLooks } from './home_menu';
import { attachSharedFiles } from './shared_files';
import { useEdgeSwipe } from './use_edge_swipe';

export const page = (): Page => {
  const controller = new HomeScreenController();
  return { Screen: HomeScreen, controller, whileOpen: () => openHome(controller) };
};

function openHome(controller: HomeScreenController) {
  controller.notificationRequestPermission().catch(Utils.logFailure);
  showReleaseNotes().catch(Utils.logFailure);
  return together(attachSharedFiles(), tellUnrecorded(), offerPassiveMode(), endActivityWithPatient());
}

/** Where everybody is once signed in: what concerns them now, in tabs. */
function HomeScreen() {
  const controller = useRouteController(HomeScreenController);
  const { Body } = tabLooks[controller.selectedTab] ?? {};
  useBackGuard(refuseBack);

  const openMenu = () =>
    void rootNavigator.showDialog(() => <HomeDrawer controller={controller} />, { transition: 'menu' });
  const openAdditions = () => void rootNavigator.showDialog(() => <EndDrawer controller={controller} />);
  const swipe = useEdgeSwipe({ onFromLeft: openMenu, onFromRight: openAdditions });

  return (
    <main data-testid="home" className="flex h-full touch-pan-y flex-col bg-main-blue/15" {...swipe}>
      <AppBarHomeWidget controller={controller} onMenu={openMenu} onAdd={openAdditions} />
      <div className="min-h-0 grow overflow-hidden rounded-t-30 bg-white pb-[env(safe-area-inset-bottom)]">
        {Body && (
          <DrawingGuard
            key={controller.selectedTab}
            otherwise={(draw) => (
              <LoadingFailure
                onRetry={() => {
                  controller.reloadTab();
                  draw();
                }}
              />
            )}
          >
            <Body />
          </DrawingGuard>
        )}
      </div>
    </main>
  );
}

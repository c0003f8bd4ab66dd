import { useEffect } from 'react';
import { rootNavigator } from '@/core/navigation/navigator';
import { refuseBack, useBackGuard, useRouteController } from '@/core/navigation/route_context';
import { sessionManager } from '@/core/session/session_manager';
import * as Utils from '@/utils/utils';
import { HomeScreenController } from '../domain/home_screen.controller';
import { AppBarHomeWidget } from './app_bar_home.widget';
import { EndDrawer } from './end_drawer';
import { HomeDrawer } from './home_drawer';
import { tabLooks } from './home_menu';

/** Where everybody is once signed in: what concerns them now, in tabs. */
export function HomeScreen() {
  const controller = useRouteController(HomeScreenController);
  const { Body } = tabLooks[controller.selectedTab] ?? {};
  useBackGuard(refuseBack);
  useEffect(() => {
    sessionManager.setFirstTimeLogin().catch(Utils.logFailure);
  }, []);

  const openMenu = () =>
    void rootNavigator.showDialog(() => <HomeDrawer controller={controller} />, { transition: 'menu' });
  const openAdditions = () => void rootNavigator.showDialog(() => <EndDrawer controller={controller} />);

  return (
    <main data-testid="home" className="flex h-full flex-col bg-main-blue/15">
      <AppBarHomeWidget controller={controller} onMenu={openMenu} onAdd={openAdditions} />
      <div className="min-h-0 grow overflow-hidden rounded-t-30 bg-white pb-[env(safe-area-inset-bottom)]">
        {Body && <Body />}
      </div>
    </main>
  );
}

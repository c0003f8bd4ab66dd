import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { FittedText } from '@/core/ui/fitted_text';
import { RoundButton } from '@/core/ui/round_button';
import { RedDot, TabStrip } from '@/core/ui/tab_strip';
import { NotificationController } from '@/features/notifications/domain/notification.controller';
import type { HomeScreenController } from '../domain/home_screen.controller';
import { tabLooks } from './home_menu';
import { useHomeNews } from './home_news';

interface AppBarHomeWidgetProps {
  controller: HomeScreenController;
  onMenu: () => void;
  onAdd: () => void;
}

const buttonColors = 'bg-main-blue/10 text-readable-blue';

/** The bar of home: the ways to everything outside the tabs, and the tabs themselves. */
export function AppBarHomeWidget({ controller, onMenu, onAdd }: AppBarHomeWidgetProps) {
  const texts = useLocalizations();
  const hasNews = useHomeNews().length > 0;
  const { hasNewNotifications } = useController(getIt(NotificationController));
  const { tabs, selectedTab } = controller;
  const menu = texts.text('homeScreen.menu');
  const title = tabLooks[selectedTab]?.title;
  return (
    <header className="shrink-0 pt-[env(safe-area-inset-top)] text-readable-blue">
      <div className="flex min-h-56 items-center justify-between gap-8 px-16">
        <span className="relative">
          <RoundButton
            asset="assets/images/menu.svg"
            label={hasNews ? `${menu}, ${texts.text('homeScreen.news')}` : menu}
            colors={buttonColors}
            onTap={onMenu}
          />
          {hasNews && <RedDot className="top-10 right-10" />}
        </span>
        <h1 className="min-w-0 grow text-center font-semibold text-20">
          {title && <FittedText text={texts.text(title)} />}
        </h1>
        {sessionManager.hasProfile(['VOL']) ? (
          <span className="size-48 shrink-0" />
        ) : (
          <RoundButton
            asset="assets/images/add.svg"
            label={texts.text('homeScreen.add')}
            colors={buttonColors}
            onTap={onAdd}
          />
        )}
      </div>
      <TabStrip
        tabs={tabs}
        looks={tabLooks}
        selectedTab={selectedTab}
        tabsWithNews={hasNewNotifications ? ['notifications'] : []}
        onSelect={(tab) => controller.setSelectedTab(tab)}
      />
    </header>
  );
}

import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { AppImage } from '@/core/ui/app_image';
import { FittedText } from '@/core/ui/fitted_text';
import { RoundButton } from '@/core/ui/round_button';
import { NotificationController } from '@/features/notifications/domain/notification.controller';
import type { HomeScreenController } from '../domain/home_screen.controller';
import type { HomeTab } from '../domain/home_tabs';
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
  const menuLabel = texts.text('homeScreen.menu');
  const title = tabLooks[controller.selectedTab]?.title;
  return (
    <header className="shrink-0 pt-[env(safe-area-inset-top)]">
      <div className="flex h-56 items-center justify-between gap-8 px-16">
        <span className="relative">
          <RoundButton
            asset="assets/images/menu.svg"
            label={hasNews ? `${menuLabel}, ${texts.text('homeScreen.news')}` : menuLabel}
            colors={buttonColors}
            onTap={onMenu}
          />
          {hasNews && <RedDot className="top-10 right-10" />}
        </span>
        <h1 className="min-w-0 grow text-center font-semibold text-20 text-readable-blue">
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
      <div className="flex h-50 justify-around px-16" role="tablist">
        {controller.tabs.map((tab) => (
          <TabButton
            key={tab}
            tab={tab}
            controller={controller}
            hasNews={tab === 'notifications' && hasNewNotifications}
          />
        ))}
      </div>
    </header>
  );
}

interface TabButtonProps {
  tab: HomeTab;
  controller: HomeScreenController;
  hasNews: boolean;
}

function TabButton({ tab, controller, hasNews }: TabButtonProps) {
  const texts = useLocalizations();
  const look = tabLooks[tab];
  if (!look) return null;
  const title = texts.text(look.title);
  const isSelected = tab === controller.selectedTab;
  return (
    <button
      type="button"
      role="tab"
      className="relative grid w-48 place-items-center text-readable-blue"
      aria-label={hasNews ? `${title}, ${texts.text('homeScreen.news')}` : title}
      aria-selected={isSelected}
      onClick={() => controller.setSelectedTab(tab)}
    >
      <span className={`border-b-2 pb-4 ${isSelected ? 'border-readable-blue' : 'border-transparent'}`}>
        <AppImage asset={isSelected ? look.selectedIcon : look.icon} className="size-32" />
      </span>
      {hasNews && <RedDot className="top-4 right-8" />}
    </button>
  );
}

const RedDot = ({ className }: { className: string }) => (
  <span className={`pointer-events-none absolute size-8 rounded-8 bg-error-red ${className}`} />
);

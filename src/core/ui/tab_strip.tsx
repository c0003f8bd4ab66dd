import type { ImageAsset } from '@/resources/image_assets';
import { useLocalizations } from '../domain/use_controller';
import type { TextKey } from '../localization/text_key';
import { AppImage } from './app_image';
import { bringIntoView } from './bring_into_view';

export interface TabLook {
  title: TextKey;
  icon: ImageAsset;
  selectedIcon: ImageAsset;
}

interface TabStripProps<Tab extends string> {
  tabs: readonly Tab[];
  /** A tab without a look is left out. */
  looks: Readonly<Partial<Record<Tab, TabLook>>>;
  selectedTab: Tab;
  /** On which of them something new waits. */
  tabsWithNews: readonly Tab[];
  onSelect: (tab: Tab) => void;
}

/** The tabs of a screen as a row of pictures, which scrolls when there are many. */
export function TabStrip<Tab extends string>(props: TabStripProps<Tab>) {
  const { tabs, looks, selectedTab, tabsWithNews, onSelect } = props;
  return (
    <div className="flex h-50 overflow-x-auto px-16 [scrollbar-width:none]" role="tablist">
      {tabs.map((tab) => {
        const look = looks[tab];
        return (
          look && (
            <TabButton
              key={tab}
              {...look}
              isSelected={tab === selectedTab}
              hasNews={tabsWithNews.includes(tab)}
              onTap={() => onSelect(tab)}
            />
          )
        );
      })}
    </div>
  );
}

interface TabButtonProps extends TabLook {
  isSelected: boolean;
  hasNews: boolean;
  onTap: () => void;
}

function TabButton({ title, icon, selectedIcon, isSelected, hasNews, onTap }: TabButtonProps) {
  const texts = useLocalizations();
  const name = texts.text(title);
  return (
    <button
      ref={isSelected ? bringIntoView : undefined}
      type="button"
      role="tab"
      className="relative grid min-w-32 grow place-items-center outline-current -outline-offset-2"
      aria-label={hasNews ? `${name}, ${texts.text('homeScreen.news')}` : name}
      aria-selected={isSelected}
      onClick={onTap}
    >
      <span className={`relative border-b-2 pb-4 ${isSelected ? 'border-current' : 'border-transparent'}`}>
        <AppImage asset={isSelected ? selectedIcon : icon} className="size-32" />
        {hasNews && <RedDot className="top-0 right-0" />}
      </span>
    </button>
  );
}

/** Marks a button behind which something new waits. */
export const RedDot = ({ className }: { className: string }) => (
  <span className={`pointer-events-none absolute size-8 rounded-8 bg-error-red ${className}`} />
);

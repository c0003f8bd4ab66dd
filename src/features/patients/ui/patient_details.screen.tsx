import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { PageView } from '@/core/navigation/navigator_view';
import { RouteContext, useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { BackButtonAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { FittedText } from '@/core/ui/fitted_text';
import { TabStrip } from '@/core/ui/tab_strip';
import { ContactController } from '@/features/contacts/domain/contact.controller';
import { PatientDetailsScreenController } from '../domain/patient_details.controller';
import { patientTabItems, TabType } from '../domain/tab_type';
import { PatientDetailsContext } from './patient_details_context';
import { AddingPicture, PatientDetailsEndDrawer } from './patient_details_end_drawer';
import { openTab, tabItems } from './patient_tabs';

export const page = ({ initialTabKey }: { initialTabKey: TabType }): Page => ({
  Screen: PatientDetailsScreen,
  controller: new PatientDetailsScreenController(initialTabKey, openTab),
});

/** One patient's record, for a carer. */
function PatientDetailsScreen() {
  const controller = useRouteController(PatientDetailsScreenController);
  const { selectedPage } = controller;
  return (
    <main className="flex h-full flex-col bg-readable-blue">
      <AppBar controller={controller} />
      <div className="min-h-0 grow overflow-hidden rounded-t-30 bg-white pb-[env(safe-area-inset-bottom)]">
        <PatientDetailsContext value={controller}>
          <RouteContext key={selectedPage.id} value={selectedPage}>
            <PageView entry={selectedPage} onRetry={() => controller.reloadTab()} />
          </RouteContext>
        </PatientDetailsContext>
      </div>
    </main>
  );
}

function AppBar({ controller }: { controller: PatientDetailsScreenController }) {
  const texts = useLocalizations();
  const { patient, selectedTab } = controller;
  const { hasUnreadMessages } = useController(getIt(ContactController));
  const { title } = tabItems[selectedTab];
  const openAdditions = () =>
    void rootNavigator.showDialog(() => <PatientDetailsEndDrawer patient={patient} />);
  return (
    <header className="shrink-0 pt-[env(safe-area-inset-top)] text-white">
      <div className="flex min-h-56 items-center justify-between gap-8 px-16">
        <BackButtonAppBarWidget backgroundColor="bg-white/15" iconColor="text-white" />
        <h1 className="min-w-0 grow text-center leading-tight">
          {title && <FittedText className="font-semibold text-20" text={texts.text(title)} />}
          <span className="block text-14 wrap-anywhere">{patient?.name}</span>
        </h1>
        <button
          type="button"
          aria-label={`${texts.text('patientDetailsScreen.add')} ${patient?.name}`}
          onClick={openAdditions}
        >
          <AddingPicture path={patient?.imgUrl ?? null} isOpen={false} />
        </button>
      </div>
      <TabStrip
        tabs={patientTabItems()}
        looks={tabItems}
        selectedTab={selectedTab}
        tabsWithNews={hasUnreadMessages ? [TabType.chat] : []}
        onSelect={(tab) => controller.selectTab(tab)}
      />
    </header>
  );
}

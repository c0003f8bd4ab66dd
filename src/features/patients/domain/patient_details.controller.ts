import { BaseController } from '@/core/domain/base_controller';
import { Listeners } from '@/core/listeners/listeners';
import { type Page, RouteEntry } from '@/core/navigation/route_entry';
import { sessionManager } from '@/core/session/session_manager';
import { loadPersonInView } from './load_person_in_view';
import { TabType } from './tab_type';

/** The patient whom a carer has opened, and which part of the record is on show. */
export class PatientDetailsScreenController extends BaseController {
  readonly patient = sessionManager.selectedPatient;
  selectedTab!: TabType;
  /** A tab is a page with a controller of its own, and begins anew when it is selected again. */
  selectedPage!: RouteEntry;

  constructor(
    initialTab: TabType,
    private readonly openTab: (tab: TabType) => Promise<Page>,
  ) {
    super();
    this.selectTab(initialTab);
    this.endWithThis(Listeners.seenAdditionListener.listen(() => this.selectTab(TabType.clinicalData)));
    this.endWithThis(() => this.selectedPage.close());
  }

  selectTab(tab: TabType) {
    if (tab === this.selectedTab) return;
    this.selectedTab = tab;
    this.openPage();
  }

  /** For a tab that can't be drawn, whose records may look well: what lives on is loaded anew, too. */
  reloadTab() {
    loadPersonInView();
    this.openPage();
  }

  private openPage() {
    const tab = this.selectedTab;
    this.selectedPage?.close();
    this.selectedPage = new RouteEntry();
    this.selectedPage.load(
      () => this.openTab(tab),
      () => this.notifyListeners(),
    );
    this.notifyListeners();
  }
}

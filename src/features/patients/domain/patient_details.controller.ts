import { BaseController } from '@/core/domain/base_controller';
import { Listeners } from '@/core/listeners/listeners';
import { type Page, RouteEntry } from '@/core/navigation/route_entry';
import { sessionManager } from '@/core/session/session_manager';
import { TabType } from './tab_type';

/** The patient whom a carer has opened, and which part of the record is on show. */
export class PatientDetailsScreenController extends BaseController {
  readonly patient = sessionManager.selectedPatient;
  selectedTab!: TabType;
  /** Each tab is a page with a controller of its own, which stays while the patient is open. */
  private readonly pages = new Map<TabType, RouteEntry>();

  constructor(
    initialTab: TabType,
    private readonly openTab: (tab: TabType) => Promise<Page>,
  ) {
    super();
    this.selectTab(initialTab);
    const { diseaseListener, allergyListener, noteListener } = Listeners;
    // What has just been added is seen.
    for (const listener of [diseaseListener, allergyListener, noteListener]) {
      this.endWithThis(listener.listen(() => this.selectTab(TabType.clinicalData)));
    }
  }

  selectTab(tab: TabType) {
    this.selectedTab = tab;
    if (!this.pages.has(tab)) {
      const page = new RouteEntry();
      this.pages.set(tab, page);
      page.load(
        () => this.openTab(tab),
        () => this.notifyListeners(),
      );
    }
    this.notifyListeners();
  }

  get selectedPage(): RouteEntry {
    return this.pages.get(this.selectedTab)!;
  }

  override dispose() {
    for (const page of this.pages.values()) page.close();
    super.dispose();
  }
}

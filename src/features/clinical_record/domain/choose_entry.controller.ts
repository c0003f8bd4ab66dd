import { BaseController } from '@/core/domain/base_controller';
import * as Utils from '@/utils/utils';

export interface CatalogueEntry {
  code: string | null;
  designation: string | null;
}

/** A list of the server's catalogue, from which one entry is chosen. */
export abstract class ChooseEntryController<Entry extends CatalogueEntry> extends BaseController {
  entries: readonly Entry[] = [];
  /** Stays chosen while the search hides it. */
  selected: Entry | null = null;
  searchTerm = '';

  setSearchTerm(term: string) {
    this.searchTerm = term;
    this.notifyListeners();
  }

  select(entry: Entry) {
    this.selected = entry;
    this.notifyListeners();
  }

  get shownEntries() {
    return this.entries.filter(({ designation }) => Utils.isFound(this.searchTerm, designation));
  }
}

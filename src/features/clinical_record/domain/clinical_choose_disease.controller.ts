import { BaseController, ViewState } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import * as Utils from '@/utils/utils';
import { ClinicalDataRepository } from '../data/clinical_data.repository';
import type { DiseaseSearchResult } from '../data/disease.model';

/** By their characters alone, as codes are ordered. */
const compare = (a: string | null, b: string | null) => {
  const [one, other] = [a ?? '', b ?? ''];
  return one < other ? -1 : Number(one > other);
};

/** Walks through the catalogue of diseases, from its chapters down to an entry with nothing below. */
export class ClinicalChooseDiseaseController extends BaseController {
  /** What has been opened, the chapter first. */
  selectedLevels: readonly DiseaseSearchResult[] = [];
  searchTerm = '';
  /** The lists that have been shown, the chapters first. */
  private levels: readonly (readonly DiseaseSearchResult[])[] = [];

  constructor(readonly onDiseaseSelected: (levels: readonly DiseaseSearchResult[]) => void) {
    super();
    this.load().catch(Utils.logFailure);
  }

  /** What lies below the entry that was opened last. */
  async load() {
    const isOutdated = this.supersede();
    this.searchTerm = '';
    this.setState(ViewState.busy);
    const opened = this.selectedLevels.at(-1);
    const found = await getIt(ClinicalDataRepository).getDiseaseChapter(opened?.code ?? '');
    if (isOutdated()) return;
    const key = opened ? 'description' : 'code';
    if (found) this.levels = [...this.levels, found.toSorted((a, b) => compare(a[key], b[key]))];
    this.setState(found ? ViewState.idle : ViewState.error);
  }

  async open(entry: DiseaseSearchResult) {
    this.selectedLevels = [...this.selectedLevels, entry];
    await this.load();
  }

  /** Back to the list in which the last entry was opened. */
  closeLast() {
    this.supersede();
    this.selectedLevels = this.selectedLevels.slice(0, -1);
    this.levels = this.levels.slice(0, this.selectedLevels.length + 1);
    this.searchTerm = '';
    this.setState(ViewState.idle);
  }

  setSearchTerm(term: string) {
    this.searchTerm = term;
    this.notifyListeners();
  }

  get shownEntries() {
    const level = this.levels[this.selectedLevels.length] ?? [];
    return level.filter(({ description }) => Utils.isFound(this.searchTerm, description));
  }

  /** A disease has been reached: nothing lies below it. */
  get isLastLevel() {
    return this.viewState === ViewState.idle && this.levels[this.selectedLevels.length]?.length === 0;
  }

  selectDisease() {
    this.onDiseaseSelected(this.selectedLevels);
  }
}

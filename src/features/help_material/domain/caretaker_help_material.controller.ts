import { BaseController } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { filterCatalogue, themesOf } from '@/features/sharing/domain/catalogue_filter';
import * as Utils from '@/utils/utils';
import type { AvailableHelpVideo } from '../data/available_help_video.model';
import { HelpMaterialsRepository } from '../data/help_materials.repository';

/** The help videos that a carer can assign. */
export class CaretakerHelpMaterialController extends BaseController {
  isLoading = false;
  hasError = false;
  /** Null until they are loaded, and when that has failed. */
  availableHelpVideos: readonly AvailableHelpVideo[] | null = null;
  filteredHelpVideos: readonly AvailableHelpVideo[] = [];
  searchTerm = '';
  selectedGroups: readonly string[] = [];
  possibleGroups: readonly string[] = [];

  constructor(readonly repository = getIt(HelpMaterialsRepository)) {
    super();
    this.getData().catch(Utils.logFailure);
  }

  async getData() {
    if (!sessionManager.featurePreferences.helpVideosPreferenceSync) {
      this.availableHelpVideos = [];
      return;
    }
    this.isLoading = true;
    this.notifyListeners();
    this.availableHelpVideos = await this.repository.getAvailableHelpVideos();
    this.isLoading = false;
    this.hasError = this.availableHelpVideos === null;
    this.possibleGroups = themesOf(this.availableHelpVideos ?? [], 'group');
    this.filter();
  }

  setHelpVideoSearchTerm(term: string) {
    this.searchTerm = term;
    this.filter();
  }

  setSelectedGroups(groups: readonly string[]) {
    this.selectedGroups = groups;
    this.filter();
  }

  private filter() {
    const { availableHelpVideos, searchTerm, selectedGroups } = this;
    this.filteredHelpVideos = filterCatalogue(availableHelpVideos ?? [], 'group', searchTerm, selectedGroups);
    this.notifyListeners();
  }
}

import { BaseController } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { filterCatalogue, themesOf } from '@/features/sharing/domain/catalogue_filter';
import * as Utils from '@/utils/utils';
import type { AvailableSurveyModel } from '../data/available_survey.model';
import { SurveysRepository } from '../data/surveys.repository';

/** The questionnaires that a carer can assign. */
export class CaretakerSurveysController extends BaseController {
  isLoading = false;
  hasError = false;
  /** Null until they are loaded, and when that has failed. */
  surveys: readonly AvailableSurveyModel[] | null = null;
  filteredSurveys: readonly AvailableSurveyModel[] = [];
  searchTerm = '';
  selectedCategories: readonly string[] = [];
  possibleCategories: readonly string[] = [];

  constructor(readonly repository = getIt(SurveysRepository)) {
    super();
    this.getData().catch(Utils.logFailure);
  }

  async getData() {
    if (!sessionManager.featurePreferences.surveyPreferenceSync) {
      this.surveys = [];
      return;
    }
    this.isLoading = true;
    this.hasError = false;
    this.notifyListeners();
    this.surveys = await this.repository.getAvailableSurveys();
    this.isLoading = false;
    this.hasError = this.surveys === null;
    this.possibleCategories = themesOf(this.surveys ?? [], 'category');
    this.filter();
  }

  setSurveySearchTerm(term: string) {
    this.searchTerm = term;
    this.filter();
  }

  setSelectedCategories(categories: readonly string[]) {
    this.selectedCategories = categories;
    this.filter();
  }

  private filter() {
    const { surveys, searchTerm, selectedCategories } = this;
    this.filteredSurveys = filterCatalogue(surveys ?? [], 'category', searchTerm, selectedCategories);
    this.notifyListeners();
  }
}

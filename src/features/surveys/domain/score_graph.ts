import { BaseController, ViewState } from '@/core/domain/base_controller';
import type { SurveyModel } from '../data/survey.model';
import { type GraphSpot, type ScoredSession, scoreAxis, scorePages } from './score_pages';

/** How a patient's scores in one questionnaire have gone, page by page. */
export class ScoreGraph extends BaseController {
  graphPages: readonly (readonly ScoredSession[])[] = [];
  graphSpots: readonly (readonly GraphSpot[])[] = [];
  /** The page on show, and the point on it that the person has touched. */
  selectedPeriod = 0;
  touchedGraphIndex = 0;

  /** Turns to the newest page. */
  build(sessions: readonly ScoredSession[]) {
    this.graphPages = scorePages(sessions);
    this.graphSpots = this.graphPages.map((page) => page.map(({ score }, x) => ({ x, y: score })));
    this.selectedPeriod = Math.max(0, this.graphPages.length - 1);
  }

  forget() {
    this.graphPages = [];
    this.viewState = ViewState.idle;
  }

  get touchedSurvey(): SurveyModel | null {
    return this.graphPages[this.selectedPeriod]?.[this.touchedGraphIndex] ?? null;
  }

  setTouchedGraphIndex(index: number) {
    this.touchedGraphIndex = index;
    this.notifyListeners();
  }

  getChartMinY = () => this.axis.min;
  getChartMaxY = () => this.axis.max;
  getHorizontalInterval = () => this.axis.interval;

  selectPreviousPeriod() {
    this.turnPeriod(-1);
  }

  selectNextPeriod() {
    this.turnPeriod(1);
  }

  private turnPeriod(step: number) {
    if (!this.graphPages[this.selectedPeriod + step]) return;
    this.selectedPeriod += step;
    this.notifyListeners();
  }

  private get axis() {
    return scoreAxis(this.graphPages[this.selectedPeriod] ?? []);
  }
}

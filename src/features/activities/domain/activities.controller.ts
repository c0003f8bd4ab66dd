import { subDays } from 'date-fns';
import { BaseController, ViewState } from '@/core/domain/base_controller';
import { getIt, register } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { ActivitiesRepository } from '../data/activities.repository';
import type { ActivityModel } from '../data/activity.model';
import { usesGoogleFit } from './uses_google_fit';

const daysOnShow = 7;

/** The exercise of the last days that the patient has sent. */
export class ActivitiesController extends BaseController {
  activities: readonly ActivityModel[] = [];

  constructor(private readonly repository: ActivitiesRepository) {
    super();
    this.endWithThis(sessionManager.onLogOut(() => this.forget()));
  }

  async getActivities() {
    if (!usesGoogleFit()) return;
    const isOutdated = this.supersede();
    this.setState(ViewState.busy);
    const now = new Date();
    const { username } = sessionManager.personInView;
    const found =
      username && (await this.repository.getGoogleFitActivities(now, subDays(now, daysOnShow), username));
    if (isOutdated()) return;
    if (found) this.activities = found;
    this.setState(found ? ViewState.idle : ViewState.error);
  }

  private forget() {
    this.supersede();
    this.activities = [];
    this.setState(ViewState.idle);
  }
}

register(ActivitiesController, () => new ActivitiesController(getIt(ActivitiesRepository)));
